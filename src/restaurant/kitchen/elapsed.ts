const two = (value: number) => String(value).padStart(2, '0');

/**
 * Seconds since a local date and time. Read by hand, because phones refuse what browsers understand; a time that
 * can't be read, or lies ahead of the device's own clock, counts as now.
 */
export function elapsed(text: string | null | undefined, now: number): number {
  const [year, month, day, hour = 0, minute = 0, second = 0] =
    /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[T ](\d{1,2}):(\d{2})(?::(\d{2}))?)?/
      .exec(text ?? '')
      ?.slice(1)
      .map((part) => Number(part ?? 0)) ?? [];
  if (!year) return 0;
  const start = new Date(year, month - 1, day, hour, minute, second).getTime();
  return Math.max(0, Math.floor((now - start) / 1000));
}

/** HH:MM:SS; the hours begin anew after a day. */
export const clock = (seconds: number): string =>
  [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60].map(two).join(':');
