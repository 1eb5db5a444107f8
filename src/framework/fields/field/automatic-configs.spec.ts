import { signal } from '@angular/core';
import { automaticConfigs } from './automatic-configs';
import type { ConfigDate, ConfigUploader, FieldConfig } from './field-config';
import { dateField } from './field-records';

const screen = () => ({
  viewConfig: signal({ view: {} }),
  files: [] as File[] | undefined,
  isVisible: (key: string) => key !== 'crop',
  getLabel: (key: string) => `label of ${key}`,
  getValue: () => 'now',
  showOld: () => true,
  getOld: () => 'before',
  getHelpText: () => '',
  getMaxLength: () => 40,
  calculateAge: (date: unknown) => `age of ${date}`,
  onFileAccept(files: File[]) {
    this.files = files;
  },
  onFileRemove(files?: File[]) {
    this.files = files;
  },
});

describe('a field that configures itself', () => {
  it('asks only for what is absent', () => {
    const field: FieldConfig = { name: 'nome', type: 'text', maxLength: 0 };
    const settings = automaticConfigs(field, { isVisible: false }, screen(), '');
    expect(settings).toEqual({ placeholder: 'label of nome', viewValue: 'now' });
    expect(field).toMatchObject({
      maxLength: 0,
      showOld: true,
      oldText: 'before',
      showHelpText: false,
    });
  });

  it.each<[FieldConfig, string | undefined]>([
    [{ name: 'nascimento', type: 'date' }, 'age of 1988'],
    [dateField('dataInicio'), undefined],
  ])('gives $0.name the age of its first value: $1', (field, age) => {
    automaticConfigs(field, {}, screen(), '1988');
    expect((field as ConfigDate).age).toBe(age);
  });

  it('gives the uploader the screen’s view, abilities and callbacks', () => {
    const context = screen();
    const field: FieldConfig & ConfigUploader = { name: 'upload', type: 'file', canRemove: false };
    const { viewValue } = automaticConfigs(field, {}, context, '');
    expect(viewValue).toBe(context.viewConfig());
    expect(field).toMatchObject({
      canCrop: false,
      canWebcam: true,
      canRemove: false,
      imageType: 'label of imageType',
    });
    field.onFileAccept?.([new File([], 'a.pdf')]);
    expect(context.files?.[0].name).toBe('a.pdf');
    field.onFileRemove?.();
    expect(context.files).toBeUndefined();
  });
});
