import type { Ref } from 'react';
import { TextInput as Plain, type TextInputProps } from 'react-native';

/**
 * A browser sets the cursor after the field was entered, so the text is selected a moment later, or right before a key
 * that comes sooner. Text that came without a key stays.
 */
function selectText(field: HTMLInputElement): void {
  const over = new AbortController();
  const { signal } = over;
  const select = () => {
    if (signal.aborted) return;
    over.abort();
    field.select();
  };
  field.addEventListener('keydown', select, { signal });
  for (const event of ['input', 'blur']) field.addEventListener(event, () => over.abort(), { signal });
  setTimeout(select);
}

/** Otherwise each letter has the browser find out anew in which direction the text runs. */
const NO_GUESSING = { dir: 'ltr' };

export const TextInput = ({
  selectTextOnFocus,
  submitBehavior,
  blurOnSubmit = submitBehavior === 'submit' ? false : undefined,
  onFocus,
  ...props
}: TextInputProps & { ref?: Ref<Plain> }) => (
  <Plain
    {...NO_GUESSING}
    {...props}
    blurOnSubmit={blurOnSubmit}
    onFocus={(event) => {
      if (selectTextOnFocus) selectText(event.target as unknown as HTMLInputElement);
      onFocus?.(event);
    }}
  />
);
