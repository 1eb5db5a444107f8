import type { AddFunction, FieldSettings, KindRecords } from './field-config';
import { rulesOf, type FieldKind } from './field-kinds';

export interface FieldInputs extends FieldSettings, Partial<KindRecords> {
  id?: string;
  context?: unknown;
  controller?: unknown;
  type?: FieldKind;
  addFunction?: Partial<AddFunction>;
}

/** The console lines for each input that a field lacks. */
export function missingInputErrors(inputs: FieldInputs): unknown[][][] {
  const { type, addFunction } = inputs;
  const id = ['Id', inputs.id];
  const context = ['Context', inputs.context];
  const controller = ['Controller', inputs.controller];
  const button = ['addFunction', addFunction];
  const whereabouts = [id, context, controller];
  const errors: unknown[][][] = [];
  const report = (before: unknown[][], ...names: string[]) =>
    errors.push([...before, ...names.map((name) => [`[${name}] missing`])]);

  const needed: (keyof FieldInputs)[] = ['id', 'context', 'controller', 'isVisible'];
  if (type !== 'list') needed.push('isEditable', 'isRequired');
  if (type !== 'list' && type !== 'sign') needed.push('placeholder', 'type');
  needed.forEach((name, place) => {
    if (inputs[name] == null) report(whereabouts.slice(0, place), name);
  });

  const { record } = rulesOf(type);
  if (record && !inputs[record] && type !== 'time') {
    report(type === 'date' ? whereabouts : [context, controller], record);
  }

  if (addFunction && !addFunction.event) report([context, button], 'addFunction.event');
  if (addFunction && !addFunction.label && !addFunction.icon) {
    report([context, button], 'addFunction.icon', 'addFunction.label');
  }
  return errors;
}
