import { missingInputErrors, type FieldInputs } from './missing-input-errors';

const WHOLE: FieldInputs = {
  id: 'nome',
  context: {},
  controller: {},
  type: 'text',
  isVisible: true,
  isEditable: false,
  isRequired: false,
  placeholder: '',
  configInput: {},
};
const none = undefined;

describe('the errors for missing inputs', () => {
  it.each<[FieldInputs, string[]]>([
    [{}, []],
    [{ id: none, context: none }, ['[id] missing', 'Id [context] missing']],
    [{ isEditable: none }, ['Id Context Controller [isEditable] missing']],
    [{ configInput: none }, ['Context Controller [configInput] missing']],
    [{ type: 'time', configInput: none }, []],
    [{ type: 'date' }, ['Id Context Controller [configDate] missing']],
    [{ type: 'radio' }, ['Context Controller [configSelect] missing']],
    [{ type: 'fileDialog', viewValue: '' }, ['Context Controller [viewValue] missing']],
    [{ type: 'sign', placeholder: none }, []],
    [{ type: 'list', placeholder: none, isEditable: none, isRequired: none }, []],
    [{ addFunction: { icon: 'add' } }, ['Context addFunction [addFunction.event] missing']],
    [
      { addFunction: { event() {} } },
      ['Context addFunction [addFunction.icon] missing [addFunction.label] missing'],
    ],
  ])('with %j', (change, expected) => {
    const errors = missingInputErrors({ ...WHOLE, ...change });
    expect(errors.map((lines) => lines.map(([word]) => word).join(' '))).toEqual(expected);
  });
});
