const two = (value: number) => String(value).padStart(2, '0');

/** Milliseconds of a date and time as a clock on the wall shows it. Phones refuse what browsers understand. */
function read(text: string | null | undefined): number {
  const [year, month, day, hour = 0, minute = 0, second = 0] =
    /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[T ](\d{1,2}):(\d{2})(?::(\d{2}))?)?/
      .exec(text ?? '')
      ?.slice(1)
      .map((part) => Number(part ?? 0)) ?? [];
  return year ? Date.UTC(year, month - 1, day, hour, minute, second) : Number.NaN;
}

/** Seconds from one time to another, both where the company is. One that can't be read, or is yet to come, is now. */
export const elapsed = (text: string | null | undefined, now: string): number =>
  Math.max(0, Math.floor((read(now) - read(text)) / 1000) || 0);

/** HH:MM:SS; the hours begin anew after a day. */
export const clock = (seconds: number): string =>
  [Math.floor(seconds / 3600) % 24, Math.floor(seconds / 60) % 60, seconds % 60].map(two).join(':');
