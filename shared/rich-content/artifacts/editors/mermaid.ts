/*
 * Lets a Mermaid diagram be edited as text, with a choice of direction where a plain flowchart
 * header is found. Parsing reads the direction from that header, and a diagram without one gets
 * the text field alone. Saving looks the header up again in the edited text and writes a newly
 * chosen direction into it.
 */
import { type BlockControlDefinition, textAt } from './definition'

const HEADER = /^(\s*(?:flowchart|graph))(?:([ \t]+)(TB|TD|BT|RL|LR))?([ \t]*(?:;[ \t]*)?)$/

const DIRECTIONS = [
  { value: 'TD', label: 'Down' },
  { value: 'LR', label: 'Right' },
  { value: 'BT', label: 'Up' },
  { value: 'RL', label: 'Left' },
]

/** The line that says how a flowchart runs: the first after front matter and comments, if it says nothing else. */
function findHeader(text: string) {
  const lines = text.split('\n')
  const isMark = (index: number) => lines[index]?.trim() === '---'
  let index = lines.findIndex((line) => line.trim() !== '')
  if (isMark(index)) {
    const close = lines.findIndex((_, other) => other > index && isMark(other))
    if (close === -1) return undefined
    index = close + 1
  }
  while (index < lines.length && /^(?:%%|$)/.test(lines[index]?.trim() ?? '')) index++
  const line = lines[index] ?? ''
  // Splitting at line feeds leaves a carriage return on the line, which HEADER would not match, so
  // it comes off here and withDirection puts it back.
  const end = line.endsWith('\r') ? '\r' : ''
  const found = HEADER.exec(end ? line.slice(0, -1) : line)
  if (!found) return undefined
  const [, keyword = '', space = ' ', direction = 'TD', tail = ''] = found
  return {
    direction: direction === 'TB' ? 'TD' : direction,
    withDirection: (next: string) => lines.with(index, keyword + space + next + tail + end).join('\n'),
  }
}

export const MERMAID_CONTROL: BlockControlDefinition = {
  type: 'mermaid',
  parse: (source) =>
    source.trim() === ''
      ? { error: 'An empty diagram has nothing to edit.' }
      : { source, direction: findHeader(source)?.direction ?? '' },
  fields: ({ direction }) => [
    ...(direction ? [{ kind: 'choice', key: 'direction', label: 'Direction', options: DIRECTIONS } as const] : []),
    { kind: 'textarea', key: 'source', label: 'Diagram' },
  ],
  serialize: (model, source) => {
    if (source.trim() === '') return source
    const text = textAt(model, 'source')
    const direction = textAt(model, 'direction')
    // The choice is compared with the old source, so a direction typed into the text wins while
    // the choice is untouched: with LR in the source and still chosen, a typed "graph BT" stays.
    const isTurned = direction !== '' && direction !== findHeader(source)?.direction
    return (isTurned ? findHeader(text)?.withDirection(direction) : undefined) ?? text
  },
}
