import { mapBodyLines } from './front-matter'

const SETTING =
  /^\s*(?:title|section|dateFormat|axisFormat|tickInterval|todayMarker|excludes|includes|weekday|weekend|click|acc\w+)/
/** An id or a tag, what a task follows, a duration, or a date with or without its time. */
const TASK_FACT = /^(?:[\w-]+|(?:after|until)\s[\w\s-]+|\d+(?:\.\d+)?\s*[a-z]+|\d[\d\s:./T-]*)$/i
/** So many colons of a name are looked at, or a long line would take for ever. */
const MOST_COLONS = 8

const DURATION = /^(\s*[\d.]+)\s*(minute|hour|day|week|month|year)s?\s*$/i
const withShortUnit = (fact: string): string =>
  fact.replace(DURATION, (_, count: string, unit: string) => {
    return count + (/^month$/i.test(unit) ? 'M' : unit.charAt(0).toLowerCase())
  })

/** The first colon that has only facts behind it ends a task's name. Those before it belong to the name. */
function withWholeTask(line: string): string {
  if (SETTING.test(line)) return line
  let at = line.indexOf(':')
  for (let colons = 0; at !== -1 && colons < MOST_COLONS; colons += 1) {
    const facts = line.slice(at + 1).split(',')
    if (facts.every((fact) => TASK_FACT.test(fact.trim()))) {
      return `${line.slice(0, at).replaceAll(':', '#58;')}:${facts.map(withShortUnit).join(',')}`
    }
    at = line.indexOf(':', at + 1)
  }
  return line
}

const DAY = String.raw`\d{4}-\d\d-\d\d`
const DAY_AND_TIME = new RegExp(String.raw`\b(${DAY})(?:[T ](\d\d:\d\d)(?::\d\d)?)?`, 'g')
/** A format that no time of day fits in. */
const DAY_FORMAT = /^(\s*dateFormat\s+YYYY-MM-DD)\s*$/m

/** In one chart all dates have one format, so each gets a time. */
function withTimes(line: string): string {
  const facts = SETTING.test(line) ? -1 : line.indexOf(':')
  if (facts === -1) return line
  const timed = line.slice(facts).replace(DAY_AND_TIME, (_, day: string, time = '00:00') => `${day} ${time}`)
  return line.slice(0, facts) + timed
}

const DAY_MS = 86_400_000
/** More days than that have a line below the chart for each. */
const FEW_DAYS = 3

/** Below a chart of a few days, the same date would stand several times, without its times. */
function withTimesBelow(chart: string): string {
  if (/^\s*axisFormat\b/m.test(chart) || /[:,]\s*[1-9][\d.]*[dwMy]\s*(?:,|$)/m.test(chart)) return chart
  const days = [...chart.matchAll(DAY_AND_TIME)].map(([, day = '']) => Date.parse(day))
  const length = (Math.max(...days) - Math.min(...days)) / DAY_MS
  return length < FEW_DAYS ? `${chart}\naxisFormat ${length === 0 ? '%H:%M' : '%d %b %H:%M'}` : chart
}

/** A task whose end can't be read is drawn without any length, as "2 weeks" is, or a date that the chart's format doesn't fit. */
export function withReadableTasks(source: string): string {
  const chart = mapBodyLines(source, withWholeTask)
  const isFormatMissing = !/^\s*dateFormat\b/m.test(chart)
  const hasTimes = new RegExp(String.raw`^[^:\n]*:.*\b${DAY}[T ]\d\d:\d\d`, 'm').test(chart)
  if (hasTimes && (isFormatMissing || DAY_FORMAT.test(chart))) {
    const timed = mapBodyLines(chart, withTimes)
    // Errors name lines, so a line that is added comes last.
    const dated = isFormatMissing ? `${timed}\ndateFormat YYYY-MM-DD HH:mm` : timed.replace(DAY_FORMAT, '$1 HH:mm')
    return withTimesBelow(dated)
  }
  if (hasTimes) return withTimesBelow(chart)
  const hasDays = new RegExp(String.raw`:.*\b${DAY}\b`).test(chart)
  return isFormatMissing && hasDays ? `${chart}\ndateFormat YYYY-MM-DD` : chart
}
