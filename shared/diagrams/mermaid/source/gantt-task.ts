const SETTING =
  /^\s*(?:title|section|dateFormat|axisFormat|tickInterval|todayMarker|excludes|includes|weekday|weekend|click|acc\w+|%%)/
/** An id or a tag, what a task follows, a duration, or a date with or without its time. */
const TASK_FACT = /^\s*(?:[\w-]+|(?:after|until)\s+[\w\s-]+|\d+(?:\.\d+)?\s*[a-z]+|\d[\d\s:./T-]*)\s*$/i

/** So many colons of a name are looked at, or a long line would take for ever. */
const MOST_COLONS = 8

/** The first colon that has only facts behind it ends a task's name. Those before it belong to the name. */
export function ganttTask(line: string): string {
  if (SETTING.test(line)) return line
  let at = line.indexOf(':')
  for (let colons = 0; at !== -1 && colons < MOST_COLONS; colons += 1) {
    const facts = line.slice(at + 1).split(',')
    if (facts.every((fact) => TASK_FACT.test(fact))) return line.slice(0, at).replaceAll(':', '#58;') + line.slice(at)
    at = line.indexOf(':', at + 1)
  }
  return line
}
