import { useEffect, useState } from 'react';
import { validateEmails } from '../core/text';
import { DialogCard } from './DialogCard';
import { emailInput, Field } from './Field';

interface Props {
  visible: boolean;
  title: string;
  /** The customer's own address. */
  email: string | null | undefined;
  /** Takes one valid address, or several as they were typed; the screen closes the dialog. */
  onSend: (email: string) => void;
  onClose: () => void;
  label?: string;
  /** What is said of an address that can't be one. */
  error?: string;
}

/** Asks where a document goes to. */
export function EmailDialog({
  visible,
  title,
  email,
  onSend,
  onClose,
  label = 'Correo electrónico',
  error = '¡Debe escribir un correo electrónico válido!',
}: Props) {
  const [text, setText] = useState('');
  const [wrong, setWrong] = useState(false);
  useEffect(() => {
    if (!visible) return;
    setText(email ?? '');
    setWrong(false);
  }, [visible, email]);
  const send = () => {
    if (!visible) return;
    if (validateEmails(text)) onSend(text.trim());
    else setWrong(true);
  };
  return (
    <DialogCard
      visible={visible}
      title={title}
      onClose={onClose}
      action={{ label: 'Enviar', icon: 'send', onPress: send }}
    >
      <Field
        label={label}
        icon="email-outline"
        {...emailInput}
        autoFocus
        placeholder={label}
        value={text}
        error={wrong && error}
        onSubmitEditing={send}
        onChangeText={(typed) => {
          setText(typed);
          setWrong(false);
        }}
      />
    </DialogCard>
  );
}
