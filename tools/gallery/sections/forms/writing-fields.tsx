/*
 * Shows the writing fields with dictation, sending and notices, without a real microphone. A
 * provider around the whole page hands every field the pretended recorder and the toast functions.
 * The select at the top decides which speech the recorder plays: the choice is kept in a module
 * object that the recorder's callback reads, and again in React state for the select itself. Chat
 * examples hold their text and clear it once sending is done.
 */
import { Button } from '@quendal/design-system/control-button'
import { Select } from '@quendal/design-system/control-select'
import { WritingFieldAddOnsProvider } from '@quendal/design-system/writing-add-ons'
import { ProInput, ProTextarea } from '@quendal/design-system/writing-field'
import { type PretendSpeech, pretendRecorder } from '@quendal/design-system/writing-field/testing/pretend-recorder'
import { PlusIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME, work } from '../../samples'

export const title = 'Writing fields'

const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(min(18rem,100%),1fr))] items-start gap-4'
/**
 * Three lines, so that fields drawn with two rows or one have more text than they show at first.
 */
const LINES = 'The order came in this morning.\nTwo of the boxes were open.\nPlease send them again.'

/** In `speech` the words come after the field may have moved on. */
const SPEECHES: Record<string, PretendSpeech> = {
  'Writes at once': { words: 'and these words were dictated' },
  'Takes 3 s to begin, and to write': { words: 'at last', startMs: 3000, transcribeMs: 3000 },
  'Takes 20 s to write': { words: 'too late for this message', transcribeMs: 20_000 },
  Fails: { words: '', error: 'No sound came from the microphone.' },
}
/**
 * A plain object and not state, because `ADD_ONS` is built once, outside any component, and its
 * callback needs one place where it can find the latest choice. Its value must be a key of
 * `SPEECHES`.
 */
const heard = { speech: 'Writes at once' }

/**
 * Built at module level, so the provider gets the same object in every render and `useVoice` stays
 * the same function. The callback looks up the speech each time it is called; a name that is not
 * in the table gives a speech without words.
 */
const ADD_ONS = {
  useVoice: pretendRecorder(() => SPEECHES[heard.speech] ?? { words: '' }),
  notify: { error: toast.error, info: toast.info, success: toast.success },
}

/**
 * `look` is spread last and can replace any prop set here. "Long text" uses this: its
 * `value={undefined}` takes away the controlled value, so that `defaultValue` can fill the field.
 */
function Chat({ name, ...look }: { name: string } & Record<string, unknown>) {
  const [text, setText] = useState('')
  return (
    <ProTextarea
      appearance="chat"
      aria-label={name}
      placeholder={name}
      value={text}
      onChange={(event) => setText(event.currentTarget.value)}
      leading={<Button variant="quiet" icon={<PlusIcon15 />} aria-label="Attach" />}
      maxHeight={240}
      onSubmit={async () => {
        // The notice and the clearing wait for this. If it rejected, neither would happen and the
        // text would stay in the field.
        await work()
        // `text` belongs to the render that made this handler, so the notice shows the message as
        // it was then, even if somebody types during the wait.
        toast.success('Sent', { description: text })
        setText('')
      }}
      onLateTranscript={(words) => toast.info('These words came late', { description: words })}
      {...look}
    />
  )
}

/**
 * The fields outside the chat examples have no state in the page; they keep their own text, and
 * `work` stands in directly as the submit handler of several.
 */
export default function WritingFields() {
  // Starts from the module object and not from a fixed name. When the page is left and opened
  // again, the select shows the speech that the recorder still uses.
  const [speech, setSpeech] = useState(heard.speech)
  return (
    <WritingFieldAddOnsProvider addOns={ADD_ONS}>
      <Example title="The pretended recorder" note="Dictate, then send, type or close meanwhile.">
        <Select
          aria-label="The recorder"
          value={speech}
          options={Object.keys(SPEECHES).map((value) => ({ value, label: value }))}
          onValueChange={(value) => {
            // Both writes are needed. Without this one the recorder would go on with the old
            // speech; without the state the select would go on showing the old name, since
            // changing a plain object does not render anything.
            heard.speech = value
            setSpeech(value)
          }}
        />
      </Example>
      <Example
        title="Messages"
        className={GRID}
        note="Enter sends in the first, ⌘ or Ctrl with Enter in the others. Undo then brings the text back."
      >
        <Chat name="Full" submitOnEnter />
        <Chat name="Full, in one row" composerOneRow />
        <Chat name="Compact" composerCard="compact" />
        <Chat name="Compact, with a bar" composerCard="compact" composerUnderRow submitText="Send" />
        <Chat name="Glass" composerCard="glass" />
        <Chat name="Long text" defaultValue={LINES} value={undefined} />
      </Example>
      <Example title="Long texts" className={GRID} note="Ctrl or ⌘ with a full stop opens the menu.">
        <ProTextarea aria-label="Note" placeholder="Note" rows={3} />
        <ProTextarea aria-label="Expands" expandable rows={2} defaultValue={LINES} auxiliaryControlsLabel="Expands" />
        <ProTextarea floatingLabel="Description" autoGrow minHeight={90} onSubmit={work} />
        <ProTextarea aria-label="One line" placeholder="One line" rows={1} onSubmit={work} autoGrow />
        <ProTextarea aria-label="Hero" placeholder="Hero" appearance="hero" rows={3} onSubmit={work} />
        <ProTextarea
          aria-label="Framed"
          placeholder="Framed"
          rows={2}
          header={<span className="text-footnote text-muted-foreground">To Northwind</span>}
          belowText={<span className="text-footnote text-muted-foreground">Everybody can read it.</span>}
        />
        <ProTextarea aria-label="Read only" readOnly defaultValue={LINES} rows={2} />
        <ProTextarea aria-label="Switched off" disabled defaultValue="Switched off" rows={2} />
        <ProTextarea aria-label="A very long word" rows={2} defaultValue={LONG_NAME} />
      </Example>
      <Example title="One line" className={GRID}>
        <ProInput aria-label="Name" placeholder="Name" />
        <ProInput aria-label="Search" clearable defaultValue="Invoices" />
        <ProInput aria-label="Reply" placeholder="Reply" onSubmit={work} submitOnEnter />
        <ProInput floatingLabel="Company" />
        <ProInput aria-label="Amount" numeric defaultValue="1,250.00" width="md" />
        <ProInput aria-label="Off" disabled defaultValue="Switched off" />
      </Example>
      <FiveHundred draw={(number) => <ProTextarea aria-label={`Note ${number}`} rows={1} />} />
    </WritingFieldAddOnsProvider>
  )
}
