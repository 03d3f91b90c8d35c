import { createElement } from 'react';
import type { DateInputProps } from './dateInput';

const two = (value: number) => String(value).padStart(2, '0');

function inputText(date: Date | null, withTime: boolean): string {
  if (!date) return '';
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return withTime ? `${day}T${two(date.getHours())}:${two(date.getMinutes())}` : day;
}

/** The browser's own picker. */
export const DateInput = ({ label, value, withTime = false, onPick }: DateInputProps) =>
  createElement('input', {
    'aria-label': label,
    type: withTime ? 'datetime-local' : 'date',
    value: inputText(value, withTime),
    onChange: (event: { target: { value: string } }) => {
      const { value: chosen } = event.target;
      if (chosen) onPick(new Date(withTime ? chosen : `${chosen}T00:00`));
    },
    style: {
      flex: 1,
      minWidth: 0,
      border: 0,
      outline: 'none',
      background: 'transparent',
      font: '17px sans-serif',
      height: 44,
    },
  });
