/*
 * Lets a person edit a text, or pick a sample, and see the page it makes under a chosen preset,
 * writer, media client and engine fault. The text is held whole, and a separate cut says how much
 * of it has arrived; a timer or the slider moves the cut, and the page draws the text up to there.
 * Once the cut reaches the end, an effect clears it and stops the timer. Ticking a task in the
 * page saves into the whole text, not into the part shown.
 */
import { Button } from '@quendal/design-system/control-button'
import { Select } from '@quendal/design-system/control-select'
import { Textarea } from '@quendal/design-system/control-textarea'
import { Slider } from '@quendal/design-system/slider'
import { formatCount } from '@quendal/kit/format'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { SyntaxOptionsProvider } from '@quendal/rich-content/contexts'
import { MediaProvider } from '@quendal/rich-content/media/media-client'
import { TaskSourceProvider } from '@quendal/rich-content/prose/tasks/task-source'
import { EVERY_CONSTRUCT } from '@quendal/rich-content/testing/every-construct'
import { HOSTILE_MARKDOWN } from '@quendal/rich-content/testing/hostile-markdown'
import { memo, useEffect, useState } from 'react'
import { Example } from '../../example'
import { chooseEngineFault, ENGINE_FAULTS, engineFault } from '../../late-engine-faults'
import { MEDIA_CLIENTS } from '../../media-clients'
import { LONG_ANSWER } from '../../samples/markdown-texts'

export const title = 'Markdown'

/**
 * The keys have to match the values in SAMPLE_OPTIONS: the picker casts its value to a key, so the
 * compiler would not notice a missing one.
 */
const SAMPLES = { every: EVERY_CONSTRUCT, hostile: HOSTILE_MARKDOWN, long: LONG_ANSWER }
const SAMPLE_OPTIONS = [
  { value: 'every', label: 'Every construct' },
  { value: 'hostile', label: 'Hostile' },
  { value: 'long', label: 'A long answer' },
]
const PRESET_OPTIONS = ['chat', 'rich', 'gfm', 'math', 'chat-cell'].map((value) => ({ value, label: value }))
const WRITER_OPTIONS = [
  { value: 'model', label: 'A model' },
  { value: 'person', label: 'A person' },
]
const MEDIA_OPTIONS = [...MEDIA_CLIENTS].map(([value, { label }]) => ({ value, label }))
/**
 * The labels below rest on this pause: 50 ms makes 20 steps a second, so steps of 2, 10 and 100
 * characters give 40, 200 and 2,000 a second. Changing the pause means changing the labels too.
 */
const PIECE_PAUSE_MS = 50
const PACE_OPTIONS = [
  { value: '2', label: '40 characters a second' },
  { value: '10', label: '200 characters a second' },
  { value: '100', label: '2,000 characters a second' },
]

interface Drawing {
  text: string
  preset: string
  isPerson: boolean
  isStreaming: boolean
  media: string
}

/**
 * The five props are strings and booleans, which memo compares by value, so a render of the parent
 * that changes none of them leaves the drawn page alone.
 */
const Page = memo(function Page({ text, preset, isPerson, isStreaming, media }: Drawing) {
  // A media choice without a client draws the markdown with no provider around it. Moving between
  // the two cases changes the tree, so React mounts the markdown anew.
  const client = MEDIA_CLIENTS.get(media)?.client
  const drawn = (
    <ChatMarkdown preset={preset} streaming={isStreaming}>
      {text}
    </ChatMarkdown>
  )
  return (
    <SyntaxOptionsProvider personWords={isPerson}>
      <div data-orvek-doc-root="" className="wrap-anywhere min-w-0 rounded-lg border border-separator p-4">
        {client ? <MediaProvider client={client}>{drawn}</MediaProvider> : drawn}
      </div>
    </SyntaxOptionsProvider>
  )
})

export default function Markdown() {
  const [text, setText] = useState(EVERY_CONSTRUCT)
  const [sample, setSample] = useState('every')
  const [preset, setPreset] = useState('chat')
  const [writer, setWriter] = useState('model')
  const [media, setMedia] = useState('working')
  const [pace, setPace] = useState('10')
  /** How much of the text has arrived; nothing when all of it has. */
  const [cut, setCut] = useState<number>()
  const [isRunning, setIsRunning] = useState(false)

  useEffect(() => {
    if (!isRunning) return
    // The step starts from the cut as it stands, so a change of pace in mid-stream restarts the
    // timer but goes on from the same place.
    const timer = setInterval(() => setCut((before = 0) => before + Number(pace)), PIECE_PAUSE_MS)
    return () => clearInterval(timer)
  }, [isRunning, pace])
  // The last step may pass the end: with 95 characters and steps of 10, the cut reaches 100 and
  // counts as arrived.
  const hasArrived = cut === undefined || cut >= text.length
  useEffect(() => {
    if (!hasArrived) return
    setIsRunning(false)
    // Back to undefined rather than the length, so that text typed afterwards is shown whole and
    // not cut at the old end.
    setCut(undefined)
  }, [hasArrived])

  // Held to the length because the cut can overshoot for one render, and because an edit can make
  // the text shorter than the cut.
  const shown = Math.min(cut ?? text.length, text.length)
  return (
    <Example
      title="A text, and the page that it makes"
      note="Drag the slider to cut the text anywhere, or let it arrive. No half-written mark shows meanwhile, what you have selected stays so, and a callout that you opened stays open."
      className="flex-col items-stretch gap-3"
    >
      <div className="flex flex-wrap items-center gap-2">
        <Select
          aria-label="Sample"
          value={sample}
          options={SAMPLE_OPTIONS}
          onValueChange={(name) => {
            setSample(name)
            setText(SAMPLES[name as keyof typeof SAMPLES])
            // Shows the new sample whole. If another was streaming, this also ends the stream
            // through the effect above.
            setCut(undefined)
          }}
        />
        <Select aria-label="Preset" value={preset} options={PRESET_OPTIONS} onValueChange={setPreset} />
        <Select aria-label="Written by" value={writer} options={WRITER_OPTIONS} onValueChange={setWriter} />
        <Select
          aria-label="Engines"
          value={engineFault()}
          options={ENGINE_FAULTS}
          onValueChange={(fault) => chooseEngineFault(fault)}
        />
        <Select aria-label="Files" value={media} options={MEDIA_OPTIONS} onValueChange={setMedia} />
        <Select aria-label="Pace" value={pace} options={PACE_OPTIONS} onValueChange={setPace} />
        <Button
          onClick={() => {
            // Starting goes back to the first character. Stopping leaves the cut where it is, so
            // the page stays half arrived and still counts as streaming.
            if (!isRunning) setCut(0)
            setIsRunning(!isRunning)
          }}
        >
          {isRunning ? 'Stop' : 'Stream'}
        </Button>
      </div>
      <Slider
        aria-label="Arrived"
        aria-valuetext={`${formatCount(shown)} characters`}
        max={text.length}
        value={[shown]}
        onValueChange={([value]) => {
          // Without this the timer would carry the slider on from where it was dropped.
          setIsRunning(false)
          setCut(value)
        }}
      />
      <div className="grid items-start gap-4 md:grid-cols-2">
        <Textarea
          mono
          rows={30}
          spellCheck={false}
          aria-label="The text"
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
        <TaskSourceProvider source={text} save={async (next) => setText(next)}>
          <Page
            {...{ preset, media }}
            text={text.slice(0, shown)}
            isPerson={writer === 'person'}
            isStreaming={!hasArrived}
          />
        </TaskSourceProvider>
      </div>
    </Example>
  )
}
