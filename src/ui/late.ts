import { Reaction, reaction } from 'mobx';
import {
  type FunctionComponent,
  memo,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';

let works: (() => void)[] = [];

/** Once the picture that is being made now has been painted. */
function afterPaint(work: () => void): void {
  if (works.push(work) > 1) return;
  requestAnimationFrame(() =>
    setTimeout(() => {
      const due = works;
      works = [];
      for (const each of due) each();
    }),
  );
}

/**
 * Like `observer`, for what may be drawn a moment later: on a slow tablet a tap shows the new total at once, and then
 * the lines that it is made of.
 */
export function late<Props extends object>(draw: (props: Props) => ReactNode): FunctionComponent<Props> {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each component, as `observer` is
  return memo(function Late(props: Props) {
    const [, redraw] = useReducer((times: number) => times + 1, 0);
    const watch = useRef<Reaction>(null);
    watch.current ??= new Reaction('late', () => afterPaint(() => watch.current && redraw()));
    useEffect(
      () => () => {
        watch.current?.dispose();
        watch.current = null;
      },
      [],
    );
    let drawn: ReactNode;
    watch.current.track(() => {
      drawn = draw(props);
    });
    return drawn;
  }) as unknown as FunctionComponent<Props>;
}

/**
 * For a field of such a part: what is typed shows at once, what the app writes there a moment later. Until then keys add
 * to what the app has, and not to what still stands in the field.
 */
export function useLateText(read: () => string, write: (text: string) => void) {
  const [value, setValue] = useState(read);
  const inField = useRef(value);
  useLayoutEffect(() => {
    inField.current = value;
  }, [value]);
  const follow = () => afterPaint(() => setValue(read()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: both belong to the part's model, which stays
  useEffect(() => reaction(read, follow), []);
  const onChangeText = (text: string) => {
    const before = inField.current;
    inField.current = text;
    setValue(text);
    if (before === read()) write(text);
    else if (text.startsWith(before)) write(read() + text.slice(before.length));
    if (read() !== text) follow();
  };
  return { value, onChangeText };
}
