/** The room that an ordered list needs for its numbers; nothing when the usual room is enough. */
export function numberIndent(start: unknown, count: number): string | undefined {
  const given = Math.trunc(Number(start ?? 1))
  const first = Number.isFinite(given) ? given : 1
  const last = first + Math.max(1, count) - 1
  const digits = Math.max(...[first, last].map((number) => String(Math.abs(number)).length)) + (first < 0 ? 1 : 0)
  return digits < 2 ? undefined : `max(1.5rem, ${(0.6 * digits + 1.1).toFixed(1)}em)`
}
