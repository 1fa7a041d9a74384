import { heading, inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { type ProgressStep, readProgressTracker } from './progress-data'

function stepInWords({ text, completed, priority, optional, estimated_hours: hours }: ProgressStep): string {
  const known = [priority, optional && 'optional', hours > 0 && `${hours} h`].filter(Boolean).join(', ')
  return `${completed ? '[x]' : '[ ]'} ${inOneLine(text)}${known && ` (${known})`}`
}

export function progressInWords(value: Fields): string | undefined {
  const tracker = readProgressTracker(value)
  if (!tracker) return undefined
  const phases = tracker.phases.map(({ name, description, steps }) =>
    paragraphs([heading(2, name), description, listOf(steps.map(stepInWords))]),
  )
  return paragraphs([heading(1, tracker.title), tracker.description, ...phases])
}
