import { createElement, useEffect, useRef, useState } from 'react';
import type { DateInputProps } from './dateInput';

const two = (value: number) => String(value).padStart(2, '0');

function inputText(date: Date | null, withTime: boolean): string {
  if (!date) return '';
  const day = `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;
  return withTime ? `${day}T${two(date.getHours())}:${two(date.getMinutes())}` : day;
}

/** Whoever types a year writes "0002" first: that is no date yet. */
const FIRST = '1000-01-01';
/** Milliseconds. The browser itself waits one second for the second digit of a month. */
const REST = 1500;

/**
 * The browser's own picker. What is typed counts once the field is left, or rests: the "1" of "11" would be January.
 */
export function DateInput({ label, value, withTime = false, text, onPick }: DateInputProps) {
  const input = useRef<HTMLInputElement>(null);
  const [focused, setFocused] = useState(false);
  const stored = inputText(value, withTime);
  const typing = useRef(false);
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined);
  const pick = () => {
    clearTimeout(rest.current);
    const chosen = input.current?.value ?? '';
    if (chosen >= FIRST && chosen !== stored) onPick(new Date(withTime ? chosen : `${chosen}T00:00`));
  };
  const latest = useRef(pick);
  latest.current = pick;
  // What isn't whole when the field is left is forgotten.
  useEffect(() => {
    if (!focused && input.current) input.current.value = stored;
  }, [stored, focused]);
  useEffect(() => () => clearTimeout(rest.current), []);
  // Some browsers write today's date into an empty field, in a grey that looks like black.
  const empty = !stored && !focused;
  const field = createElement('input', {
    ref: input,
    'aria-label': label,
    type: withTime ? 'datetime-local' : 'date',
    defaultValue: stored,
    max: withTime ? '9999-12-31T23:59' : '9999-12-31',
    onKeyDown: () => {
      typing.current = true;
    },
    onPointerDown: () => {
      typing.current = false;
    },
    onChange: () => {
      clearTimeout(rest.current);
      if (typing.current) rest.current = setTimeout(() => latest.current(), REST);
      else pick();
    },
    onFocus: () => setFocused(true),
    onBlur: () => {
      setFocused(false);
      typing.current = false;
      pick();
    },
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
      opacity: empty ? 0 : 1,
    },
  });
  const words = createElement('span', { 'aria-hidden': true, style: WORDS }, text);
  return createElement('div', { style: FRAME }, empty && words, field);
}

const FRAME = { position: 'relative', display: 'flex', flex: 1, minWidth: 0 } as const;
const WORDS = {
  position: 'absolute',
  inset: 0,
  overflow: 'hidden',
  whiteSpace: 'nowrap',
  textOverflow: 'ellipsis',
  font: '17px sans-serif',
  lineHeight: '44px',
  color: '#5f6368',
  pointerEvents: 'none',
} as const;
