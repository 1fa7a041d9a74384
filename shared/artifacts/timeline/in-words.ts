import { heading, inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { normalizeTimeline, type TimelinePeriod } from './timeline-data'

function periodInWords({ period, description = '', events }: TimelinePeriod): string {
  const told = events.map(({ title, date, category, description, status }) => {
    const when = [date, category].filter(Boolean).join(', ')
    const box = status === 'completed' ? '[x]' : '[ ]'
    return `${box} **${inOneLine(title)}**${when && ` (${when})`}${description && ` – ${description}`}`
  })
  return paragraphs([heading(2, period), description, listOf(told)])
}

export function timelineInWords(value: Fields): string | undefined {
  const reading = normalizeTimeline(value)
  if (!('timeline' in reading)) return undefined
  const { title, description = '', periods } = reading.timeline
  // A timeline without periods has one that is called like itself.
  const told = periods.map((period) => periodInWords(period.period === title ? { ...period, period: '' } : period))
  return paragraphs([heading(1, title), description, ...told])
}
