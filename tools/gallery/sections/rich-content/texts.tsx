/*
 * Shows RichContent with short titles inside a line, with an editable source at a look of one's
 * choosing, and with a fixed answer at all the looks in LEVELS. The picker and the examples at the
 * end share that table, so a new entry turns up in both. Typing changes the source of the middle
 * example and leaves the others as they are.
 */
import { Select } from '@quendal/design-system/control-select'
import { Textarea } from '@quendal/design-system/control-textarea'
import { RichContent, type RichContentProps } from '@quendal/rich-content/rich-content/rich-content'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Texts of people and models'

/**
 * A backslash at the end of a line joins it to the next, so the opening paragraph reaches the
 * renderer as one line. The escaped backticks at the end form a real code fence.
 */
const ANSWER = `# High water

Boats leave an **hour before** high water, so [look at the table](https://tides.example) first. A late boat waits for \
the next tide, *six hours and twelve minutes* later.

## This week

| Day | High | Low |
| --- | ---: | ---: |
| Monday | 4.1 m | 0.7 m |
| Tuesday | 4.3 m | 0.5 m |

### To bring

- warm clothes, and {{guest_name}}
- [x] a ticket
  - [ ] and one for the dog
  - [x] with a <mark>stamp</mark> or a ==date==

Slack water
: The quiet between two tides, about $h = 0$

Press <kbd>R</kbd> for the radio.

> The sea is never late.

\`\`\`ts
const next = high + 12.4 * HOUR
\`\`\``

/**
 * Plain text, inline marks, a link with math, and the JSON of a kind. Each text is also its React
 * key, so no two may be the same.
 */
const TITLES = [
  'Plain: 50% off, today only',
  'The **next** tide, by `boat`',
  'See [the table](https://tides.example), then $$h = 4.1$$',
  '{"__kind":"quiz_set","title":"Rivers"}',
]

/**
 * The name is the option's value, the caption and the React key at once, so it has to be unique.
 */
const LEVELS: readonly (Pick<RichContentProps, 'level' | 'density' | 'variant'> & { readonly name: string })[] = [
  { name: 'Standard', level: 'standard' },
  { name: 'Standard, compact', level: 'standard', density: 'compact' },
  { name: 'Full', level: 'full' },
  { name: 'Full, compact', level: 'full', density: 'compact' },
  { name: 'Full, for reading', level: 'full', variant: 'reading' },
]

export default function Texts() {
  const [source, setSource] = useState(ANSWER)
  // Has to be a name from LEVELS, or the picker starts on a value that it doesn't offer.
  const [look, setLook] = useState('Full')
  // Takes the name off, so that just the component's own props are spread: 'Full, compact' leaves
  // level 'full' and density 'compact'. The name then serves as the key of the drawn text, so
  // another look mounts it anew, while the typed source stays, as it is held here. An unknown look
  // falls back to level 'full'.
  const { name, ...chosen } = LEVELS.find((level) => level.name === look) ?? { name: look, level: 'full' }
  return (
    <>
      <Example
        title="Within a line"
        note="Each stands in a paragraph, and in a button, where its link leads nowhere."
        className="flex-col items-start"
      >
        {TITLES.map((text) => (
          <p key={text}>
            <RichContent level="inline" source={text} /> ·{' '}
            <button type="button" className="rounded-sm border border-border px-1">
              <RichContent level="inline" links="text" source={text} />
            </button>
          </p>
        ))}
      </Example>
      <Example
        title="As a body of text"
        note="Choose “Host after 3 s” at the left: the text is there at once, and becomes rich in place."
        className="flex-col items-stretch gap-3"
      >
        <Select
          aria-label="Level and look"
          value={look}
          options={LEVELS.map((level) => ({ value: level.name, label: level.name }))}
          onValueChange={setLook}
        />
        <div className="grid items-start gap-4 md:grid-cols-2">
          <Textarea
            mono
            rows={24}
            spellCheck={false}
            aria-label="The source"
            value={source}
            onChange={({ target }) => setSource(target.value)}
          />
          <div className="min-w-0 rounded-lg border border-separator p-4">
            <RichContent key={name} source={source} {...chosen} />
          </div>
        </div>
      </Example>
      {LEVELS.map(({ name: caption, ...level }) => (
        <Example key={caption} title={caption} className="block">
          <RichContent source={ANSWER} {...level} />
        </Example>
      ))}
    </>
  )
}
