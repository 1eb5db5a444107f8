import { FormControl } from '@angular/forms';
import { setUpClient } from '@testing/test-client';
import { showInput } from '@testing/show-input';
import { TextBox } from './text-box';

it('keeps the browser from offering the typed text to its next user', async () => {
  setUpClient();
  const { box } = await showInput(TextBox, { controller: new FormControl('') });
  expect(box().getAttribute('autocomplete')).toBe('off');
});
