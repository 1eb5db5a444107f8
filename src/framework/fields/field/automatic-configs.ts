import type { FieldContext } from '@framework/view-config/field-context';
import type { Marks } from '../marks/field-marks';
import type {
  ConfigDate,
  ConfigInput,
  ConfigUploader,
  FieldConfig,
  FieldSettings,
} from './field-config';
import { rulesOf } from './field-kinds';
import { FieldQuestions } from '@framework/view-config/field-questions';

/** The uploader's abilities. By default, each is on while the view shows the key beside it. */
const ABILITIES = [
  ['canCrop', 'crop'],
  ['canDownload', 'download'],
  ['canUpload', 'upload'],
  ['canRemove', 'remove'],
  ['canWebcam', 'webcam'],
] as const;

/**
 * The uploader's image settings. By default, each is the label of the view's key with the same
 * name.
 */
const IMAGE_SETTINGS = [
  'imageWidthResize',
  'imageType',
  'imageQuality',
  'imageHeightResize',
] as const;

/**
 * Fills in the record `field` from the screen: the settings that `given` lacks, and whatever else
 * the record leaves open. Returns the settings that `given` lacks.
 */
export function automaticConfigs(
  field: FieldConfig,
  given: FieldSettings,
  context: FieldContext,
  value: unknown,
  ask = new FieldQuestions(context),
): FieldSettings {
  const { name: key, type } = field;
  const forFiles = type === 'file' || type === 'fileDialog';
  const questions = {
    isVisible: () => ask.isVisible(key),
    isEditable: () => ask.isEditable(key),
    isRequired: () => ask.isRequired(key),
    placeholder: () => context.getLabel?.(key),
    viewValue: () => (forFiles ? viewConfigOf(context) : ask.value(key)),
  };
  const settings: FieldSettings = Object.fromEntries(
    Object.entries(questions)
      .filter(([name]) => given[name as keyof FieldSettings] == null)
      .map(([name, answer]) => [name, answer()]),
  );
  Object.assign(field, settings);

  fillMarks(field as Marks, key, context, ask);
  const { record } = rulesOf(type);
  if (record === 'configInput') (field as ConfigInput).maxLength ??= context.getMaxLength?.(key);
  if (record === 'configDate' && value && !(field as ConfigDate).ageless) {
    (field as ConfigDate).age ||= context.calculateAge?.(value);
  }
  if (record === 'configUploader') fillUploader(field as ConfigUploader, key, context, ask);
  return settings;
}

function viewConfigOf(context: FieldContext): unknown {
  const { viewConfig } = context as { viewConfig?: unknown };
  return typeof viewConfig === 'function' ? viewConfig() : viewConfig;
}

function fillMarks(marks: Marks, key: string, context: FieldContext, ask: FieldQuestions): void {
  if (!marks.showOld && context.showOld) {
    marks.showOld = !!ask.showOld(key);
    if (context.getOld) marks.oldText = context.getOld(key);
  }
  if (!marks.showHelpText && context.getHelpText) {
    marks.helpText = context.getHelpText(key);
    marks.showHelpText = !!marks.helpText;
  }
}

function fillUploader(
  uploader: ConfigUploader,
  key: string,
  context: FieldContext,
  ask: FieldQuestions,
): void {
  uploader.multiple ??= ask.isMultiple(key);
  uploader.maximumFileSize ??= ask.maxFileSize(key);
  uploader.supportedFiles ??= context.getSupportedFiles?.(key);
  uploader.onFileAccept ||= ask.fileAccepted;
  uploader.onFileRemove ||= ask.fileRemoved;
  for (const setting of IMAGE_SETTINGS) uploader[setting] ??= context.getLabel?.(setting);
  for (const [ability, entry] of ABILITIES) uploader[ability] ??= ask.isVisible(entry);
}
