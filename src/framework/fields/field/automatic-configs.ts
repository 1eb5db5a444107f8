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
import { ScreenFields } from '@framework/view-config/screen-fields';

/** The uploader's abilities. By default, each is on if the view shows the key beside it. */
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
 * Reads from the screen the settings that `given` lacks, and returns them. Also writes them into
 * `field`, and fills in what else is missing there.
 */
export function automaticConfigs(
  field: FieldConfig,
  given: FieldSettings,
  context: FieldContext,
  value: unknown,
  fields = new ScreenFields(context),
): FieldSettings {
  const { name: key, type } = field;
  const forFiles = type === 'file' || type === 'fileDialog';
  const questions = {
    isVisible: () => fields.isVisible(key),
    isEditable: () => fields.isEditable(key),
    isRequired: () => fields.isRequired(key),
    placeholder: () => context.getLabel?.(key),
    viewValue: () => (forFiles ? viewConfigOf(context) : fields.value(key)),
  };
  const settings: FieldSettings = Object.fromEntries(
    Object.entries(questions)
      .filter(([name]) => given[name as keyof FieldSettings] == null)
      .map(([name, answer]) => [name, answer()]),
  );
  Object.assign(field, settings);

  fillMarks(field as Marks, key, context, fields);
  const { record } = rulesOf(type);
  if (record === 'configInput') (field as ConfigInput).maxLength ??= context.getMaxLength?.(key);
  if (record === 'configDate' && value && !(field as ConfigDate).ageless) {
    (field as ConfigDate).age ||= context.calculateAge?.(value);
  }
  if (record === 'configUploader') fillUploader(field as ConfigUploader, key, context, fields);
  return settings;
}

function viewConfigOf(context: FieldContext): unknown {
  const { viewConfig } = context as { viewConfig?: unknown };
  return typeof viewConfig === 'function' ? viewConfig() : viewConfig;
}

function fillMarks(marks: Marks, key: string, context: FieldContext, fields: ScreenFields): void {
  if (!marks.showOld && context.showOld) {
    marks.showOld = !!fields.showOld(key);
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
  fields: ScreenFields,
): void {
  uploader.multiple ??= fields.isMultiple(key);
  uploader.maximumFileSize ??= fields.maxFileSize(key);
  uploader.supportedFiles ??= context.getSupportedFiles?.(key);
  uploader.onFileAccept ||= fields.fileAccepted;
  uploader.onFileRemove ||= fields.fileRemoved;
  for (const setting of IMAGE_SETTINGS) uploader[setting] ??= context.getLabel?.(setting);
  for (const [ability, entry] of ABILITIES) uploader[ability] ??= fields.isVisible(entry);
}
