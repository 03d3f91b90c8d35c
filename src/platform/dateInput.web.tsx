import { createElement, useEffect, useRef } from 'react';
import type { DateInputProps } from './dateInput';

const two = (value: number) => String(value).padStart(2, '0');

function inputText(date: Date | null, withTime: boolean): string {
  if (!date) return '';
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return withTime ? `${day}T${two(date.getHours())}:${two(date.getMinutes())}` : day;
}

/** Whoever types a year writes "0002" first: that is no date yet. */
const FIRST = '1000-01-01';

/** The browser's own picker. What is typed stays in it until it is a whole date. */
export function DateInput({ label, value, withTime = false, onPick }: DateInputProps) {
  const input = useRef<HTMLInputElement>(null);
  const text = inputText(value, withTime);
  const show = () => {
    if (input.current && input.current.value !== text) input.current.value = text;
  };
  useEffect(show, [text]);
  return createElement('input', {
    ref: input,
    'aria-label': label,
    type: withTime ? 'datetime-local' : 'date',
    defaultValue: text,
    max: withTime ? '9999-12-31T23:59' : '9999-12-31',
    onChange: (event: { target: { value: string } }) => {
      const { value: chosen } = event.target;
      if (chosen >= FIRST) onPick(new Date(withTime ? chosen : `${chosen}T00:00`));
    },
    onBlur: show,
    style: {
      flex: 1,
      minWidth: 0,
      // Its own little calendar takes the room that the year needs where two dates stand side by side.
      marginRight: -8,
      border: 0,
      outline: 'none',
      background: 'transparent',
      font: '17px sans-serif',
      height: 44,
    },
  });
}
