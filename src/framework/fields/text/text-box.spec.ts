import { FormControl } from '@angular/forms';
import { setUpClient } from '@testing/test-client';
import { showInput } from '@testing/show-input';
import { TextBox } from './text-box';

it('has the browser keep nothing of what is typed, for whoever uses it next', async () => {
  setUpClient();
  const { box } = await showInput(TextBox, { controller: new FormControl('') });
  expect(box().getAttribute('autocomplete')).toBe('off');
});
