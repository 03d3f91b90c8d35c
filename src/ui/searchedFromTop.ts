import { useCallback, useEffect, useRef } from 'react';
import type { PagedList } from '../core/PagedList';

interface Scrolled {
  scrollToOffset: (to: { offset: number; animated: boolean }) => void;
}

/** The `ref` of a list: what was searched for begins at the top; after any other change the list stays where it was. */
export function useSearchedFromTop({ shown }: Pick<PagedList<unknown>, 'shown'>) {
  const list = useRef<Scrolled>(null);
  const before = useRef(shown);
  useEffect(() => {
    if (shown !== before.current) list.current?.scrollToOffset({ offset: 0, animated: false });
    before.current = shown;
  }, [shown]);
  return useCallback((found: Scrolled | null) => {
    list.current = found;
  }, []);
}
