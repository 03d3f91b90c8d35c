import type { Ref } from 'react';
import { TextInput as Plain, type TextInputProps } from 'react-native';

/**
 * A browser selects the text a moment after the field was entered. Whoever typed by then would lose what they typed with
 * the next key.
 */
function selectText(field: HTMLInputElement): void {
  const { value } = field;
  setTimeout(() => {
    if (document.activeElement === field && field.value === value) field.select();
  });
}

export const TextInput = ({ selectTextOnFocus, onFocus, ...props }: TextInputProps & { ref?: Ref<Plain> }) => (
  <Plain
    {...props}
    onFocus={(event) => {
      if (selectTextOnFocus) selectText(event.target as unknown as HTMLInputElement);
      onFocus?.(event);
    }}
  />
);
