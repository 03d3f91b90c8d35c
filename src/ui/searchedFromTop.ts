import { useCallback, useEffect, useRef } from 'react';
import type { PagedList } from '../core/PagedList';

interface Scrolled {
  scrollToOffset: (to: { offset: number; animated: boolean }) => void;
}

/** The `ref` of a list: what was searched for begins at the top; after any other change the list stays where it was. */
export function useSearchedFromTop({ rows, page, search }: Pick<PagedList<unknown>, 'rows' | 'page' | 'search'>) {
  const list = useRef<Scrolled>(null);
  const shown = useRef({ rows, search });
  useEffect(() => {
    if (rows === shown.current.rows || page > 0) return;
    if (search !== shown.current.search) list.current?.scrollToOffset({ offset: 0, animated: false });
    shown.current = { rows, search };
  }, [rows, page, search]);
  return useCallback((found: Scrolled | null) => {
    list.current = found;
  }, []);
}
