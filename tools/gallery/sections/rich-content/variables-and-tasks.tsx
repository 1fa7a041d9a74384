/*
 * Shows variables drawn as chips, and a task list whose checkboxes and source are two views of one
 * string. Tasks reads the checkboxes out of the source on each render, so a tick and an edit in
 * the textarea both take effect by changing that string.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { Textarea } from '@quendal/design-system/control-textarea'
import { toggleTaskInSource } from '@quendal/rich-content/tasks/toggle-task'
import { splitVariableChips } from '@quendal/rich-content/variables'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Variables and tasks'

const PROMPT = `Write to {{guest_name}} about the stay. {{#late_arrival}}Say where the key is.{{/late_arrival}} \
Sign as {{The Host}}, and keep {{a_very_long_name_for_what_the_guest_has_asked_about_breakfast}} in mind.`

/**
 * Two tasks have the same text, so text alone can't tell which was ticked; their places, 0 and 2,
 * do. The line in the code fence is not counted.
 */
const PLAN = `## Before they come

- [ ] Air the rooms
- [x] Fill the fridge
- [ ] Air the rooms

\`\`\`md
- [ ] In code, and so no task
\`\`\``

/** The tasks as a page would show them: what they say, in their order. */
const tasksOf = (source: string) =>
  source
    .replace(/```[\s\S]*?```/g, '')
    .split('\n')
    .flatMap((line) => {
      // A line that is no task gives an empty array, so box is undefined and the line is dropped.
      // An unticked box is a space, which is a truthy string, so it stays: "- [x] Fill the fridge"
      // becomes checked with the text "Fill the fridge".
      const [, box, text = ''] = /^- \[([ x])\] (.*)$/.exec(line) ?? []
      return box ? [{ checked: box === 'x', text }] : []
    })

function Tasks() {
  // The one state of both views. A tick passes the text and its place among the tasks to
  // toggleTaskInSource; if that returns null or undefined, the source stays as it was.
  const [source, setSource] = useState(PLAN)
  return (
    <>
      <div className="flex flex-col gap-1.5">
        {tasksOf(source).map(({ checked, text }, index) => (
          // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is the control.
          <label key={String(index)} className="flex items-center gap-2">
            <Checkbox
              checked={checked}
              onCheckedChange={(next) =>
                setSource(toggleTaskInSource(source, { text, index, checked: next === true }) ?? source)
              }
            />
            {text}
          </label>
        ))}
      </div>
      <Textarea
        mono
        rows={10}
        aria-label="The plan’s source"
        value={source}
        onChange={({ target }) => setSource(target.value)}
      />
    </>
  )
}

export default function VariablesAndTasks() {
  return (
    <>
      <Example
        title="Variables"
        note="Point at a chip, tab to it or press it: a card says how it will be sent."
        className="block leading-7"
      >
        {splitVariableChips(PROMPT)}
      </Example>
      <Example
        title="Tasks"
        note="Two tasks say the same. A tick changes one character of the source, in the right line."
        className="grid items-start gap-6 md:grid-cols-2"
      >
        <Tasks />
      </Example>
    </>
  )
}
