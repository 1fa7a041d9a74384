/** Days as rows hold them. A day has no time of day, so no time zone may move it. */
export function dayFormats() {
  /** The day as "2026-05-04"; null for what is none. */
  function calendarDay(value: unknown): string | null {
    const [, day] = /^\s*(\d{4}-\d{2}-\d{2})(?:\s*$|T00:00:00(?:\.0+)?Z?\s*$)/.exec(String(value ?? '')) ?? []
    const date = day ? new Date(`${day}T00:00:00Z`) : new Date(value instanceof Date ? value : String(value ?? ''))
    if (Number.isNaN(date.getTime())) return null
    if (day) return date.toISOString().startsWith(day) ? day : null
    const two = (part: number) => String(part).padStart(2, '0')
    return `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
  }
  function formatDay(value: unknown, options: Intl.DateTimeFormatOptions = { dateStyle: 'medium' }): string {
    const day = calendarDay(value)
    if (day === null) return ''
    return new Intl.DateTimeFormat(undefined, { ...options, timeZone: 'UTC' }).format(new Date(`${day}T00:00:00Z`))
  }
  return { calendarDay, formatDay }
}
