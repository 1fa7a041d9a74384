/*
 * Shows how one source text is read in four ways: cut into protected islands, as plain text, as
 * readable markdown, and as envelopes of the kinds in it. The typed text goes through
 * useArrivingText, which waits for typing to pause and can replay the text in growing pieces. The
 * four views get the same arrived part; the cuts and the envelopes are also told whether more is
 * coming, as an island may still be open. What the views draw is capped at DRAWN_CHARACTERS,
 * though they read all that has arrived.
 */
import { kindTextMarkdown } from '@quendal/content-ir/kind-text/kind-text-markdown'
import { createKindParser, RegionNodeStore } from '@quendal/content-ir/parser'
import type { KindSchema } from '@quendal/content-ir/schema'
import { Button } from '@quendal/design-system/control-button'
import { Textarea } from '@quendal/design-system/control-textarea'
import { formatCount } from '@quendal/kit/format'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { type IslandType, type SourceIsland, scanContentSource, sourceIslands } from '@quendal/rich-content/scanner'
import { type CSSProperties, memo, type ReactNode, useEffect, useRef, useState } from 'react'
import { Example } from '../../example'

export const title = 'Source text'

/**
 * Backslashes and backticks are escaped for the template literal, so the formula reaches the
 * scanner with a single backslash before "frac". The first day has a "hills" field that SCHEMAS
 * doesn't list, and the itinerary leaves out its optional title.
 */
const SAMPLE = `---
title: A weekend in Lisbon
---

Two days on foot 🇵🇹, for about $60 each.<orvekcite n="1"/> Ask {{guest_name}} first, and see [[Packing|the list]].

{"__kind": "itinerary", "days": [
  {"__kind": "day", "name": "Saturday", "stops": ["Alfama", "Belém"], "hills": 7},
  {"__kind": "day", "name": "Sunday", "stops": ["Cascais"]}
]}

> [!TIP] Trams
> Line 28 is full after ten.

\`\`\`ts
const cost = (days: number) => \`$\${days * 60}\`
\`\`\`

A tram that brakes with $a = 2$ m/s² stops after

$$
s = \\frac{v^2}{2a}
$$

photos/
├── saturday/
│   └── alfama.jpg
└── sunday/

<thinking>
Should the beach come first? It may rain.
</thinking>

<decision question="Where do you want to stay?">
Alfama or Chiado?
</decision>

Then **enjoy** it.
`

/** The kinds that the envelopes know. */
const SCHEMAS: Readonly<Record<string, KindSchema>> = {
  itinerary: {
    kind: 'itinerary',
    fields: { title: { type: 'string' }, days: { type: 'array', itemKinds: ['day'], required: true } },
  },
  day: { kind: 'day', fields: { name: { type: 'string', required: true }, stops: { type: 'string[]' } } },
}

const MEGABYTE = 1_000_000
/**
 * Twelve characters long. A megabyte divided by 12 is 83,333.3, and repeat drops the fraction, so
 * the button makes 999,996 characters.
 */
const HOSTILE = '<div>\n<note>'

/** What stands together for a reader has one colour. */
const TONES: Readonly<Record<IslandType, string>> = {
  front_matter: 'slate',
  html_comment: 'slate',
  anchor: 'slate',
  fence: 'emerald',
  tree: 'lime',
  math_block: 'violet',
  math_inline: 'violet',
  json: 'amber',
  kind_json: 'amber',
  directive: 'indigo',
  callout: 'sky',
  footnote_def: 'cyan',
  cite: 'cyan',
  variable: 'teal',
  wikilink: 'teal',
  media_ref: 'teal',
  xml_region: 'fuchsia',
  xml_attr: 'rose',
  xml_inline: 'rose',
  xml_container: 'pink',
  html_block: 'pink',
  xml_tag: 'pink',
  html_tag: 'pink',
}

const PIECE_PAUSE_MS = 40
/** A long text comes in larger pieces, so that it arrives in about as many. */
const MOST_PIECES = 200
/**
 * Decides the piece for texts of up to 1,200 characters, where a 200th part is 6 or less. A text
 * of 3,000 comes in 200 pieces of 15.
 */
const SHORTEST_PIECE = 6
/** A page that drew every cut of a very long text would be slow for that alone. */
const DRAWN_CHARACTERS = 20_000

/** The text as far as it has arrived. Typing shows all of it, a long one once the typing pauses. */
function useArrivingText(text: string) {
  // What the views are drawn from. It follows the typed text after a delay, so the textarea never
  // waits for the scan of a long text.
  const [settled, setSettled] = useState(text)
  // Undefined means that all has arrived; 0 means that a stream has just begun and nothing is
  // shown yet.
  const [arrived, setArrived] = useState<number>()
  // A ref, since noting the time must not cause another render.
  const drawingSince = useRef(0)

  useEffect(() => {
    // One millisecond for each 1,000 characters, at most 400: a text of 50,000 waits 50 ms, a
    // megabyte 400 ms. Each keystroke clears the timer before it.
    const timer = setTimeout(() => setSettled(text), Math.min(text.length / 1000, 400))
    return () => clearTimeout(timer)
  }, [text])

  useEffect(() => {
    // At 0 the noted time is left from an earlier stream, or was never set, so it is not counted.
    // Later the effect runs after the piece was drawn: if that took 120 ms, the next piece comes
    // after 40 + 120 = 160 ms.
    if (arrived === undefined) return
    // What took long to draw gives the page as much time for other things.
    const spent = arrived === 0 ? 0 : performance.now() - drawingSince.current
    const timer = setTimeout(() => {
      drawingSince.current = performance.now()
      const next = arrived + Math.max(SHORTEST_PIECE, Math.ceil(settled.length / MOST_PIECES))
      // Reaching the end gives undefined instead of the length, which is what ends the streaming
      // state. With 1,000 characters in pieces of 6, the step from 996 would give 1,002, and so
      // ends it.
      setArrived(next < settled.length ? next : undefined)
    }, PIECE_PAUSE_MS + spent)
    return () => clearTimeout(timer)
  }, [arrived, settled])

  // With arrived undefined, slice runs to the end and gives the whole text.
  return {
    text: settled.slice(0, arrived),
    isArriving: arrived !== undefined,
    stream: () => setArrived(0),
    finish: () => setArrived(undefined),
  }
}

function Island({ island, children }: { island: SourceIsland; children: ReactNode }) {
  const { islandType, inline, complete, meta } = island
  // The type and the first detail that is present, so 'kind_json' with the kind 'itinerary' reads
  // "kind json · itinerary". Without a detail the type stands alone.
  const name = [islandType.replaceAll('_', ' '), meta.kind ?? meta.lang ?? meta.name ?? meta.tag]
    .filter(Boolean)
    .join(' · ')
  // The colour travels in a CSS variable because Tailwind finds class names as literal text; a
  // class put together from the tone would get no styles.
  const style = { '--tone': `var(--orvek-chip-${TONES[islandType]})` } as CSSProperties
  const look = complete ? 'bg-[hsl(var(--tone)/0.12)]' : 'bg-[hsl(var(--tone)/0.05)] outline-1 outline-dashed'
  // An inline island stands within a sentence, so it has to be an element that doesn't break the
  // line. Its name goes into the tooltip, and a dashed outline alone says that it is open.
  if (inline) {
    return (
      <mark title={name} style={style} className={`rounded-sm text-inherit outline-[hsl(var(--tone)/0.6)] ${look}`}>
        {children}
      </mark>
    )
  }
  return (
    <div style={style} className={`rounded-md px-2.5 py-1.5 outline-[hsl(var(--tone)/0.6)] ${look}`}>
      <div className="font-sans text-caption text-[hsl(var(--tone))]">{complete ? name : `${name} · still open`}</div>
      {children}
    </div>
  )
}

/** The prose between its islands, and those. */
function proseParts(raw: string, start: number, inlines: readonly SourceIsland[]): ReactNode[] {
  // Island offsets count from the start of the whole text, while raw begins at start, hence the
  // subtraction. For a block at 100 with an island from 110 to 115, this gives raw 0 to 10 and
  // then the island, and the last line adds raw from 15. The islands have to be in order and not
  // overlap.
  const parts = inlines.flatMap((island, index) => [
    raw.slice((inlines[index - 1]?.end ?? start) - start, island.start - start),
    <Island key={island.start} island={island}>
      {island.raw}
    </Island>,
  ])
  return [...parts, raw.slice((inlines.at(-1)?.end ?? start) - start)]
}

const Cuts = memo(function Cuts({ text, streaming }: { text: string; streaming: boolean }) {
  const blocks = scanContentSource(text, { streaming })
  // Gaps are not drawn. Blocks that start past the limit have to go here, or the slice below would
  // get a negative end, which counts from the back.
  const drawn = blocks.filter(({ start, kind }) => kind !== 'gap' && start < DRAWN_CHARACTERS)
  return (
    <div className="flex flex-col gap-2 whitespace-pre-wrap font-mono text-code [overflow-wrap:anywhere]">
      {drawn.map(({ islandType, inlines, ...block }) => {
        // A block that crosses the limit is cut at it: one that starts at 19,500 shows its first
        // 500 characters.
        const raw = block.raw.slice(0, DRAWN_CHARACTERS - block.start)
        // An inline island that ends past the limit is not marked. What fits of it is drawn as
        // part of the prose.
        const within = inlines.filter(({ end }) => end <= DRAWN_CHARACTERS)
        return islandType === null ? (
          <div key={block.start}>{proseParts(raw, block.start, within)}</div>
        ) : (
          <Island key={block.start} island={{ ...block, islandType, inline: false }}>
            {raw}
          </Island>
        )
      })}
      {text.length > DRAWN_CHARACTERS && (
        <div className="font-sans text-callout text-label-secondary">
          {formatCount(text.length - DRAWN_CHARACTERS)} more characters
        </div>
      )}
    </div>
  )
})

/**
 * The limit applies to the converted text, so the conversion itself still reads all of the source.
 */
const PlainText = memo(function PlainText({ text }: { text: string }) {
  return (
    <div className="whitespace-pre-wrap text-callout [overflow-wrap:anywhere]">
      {markdownToPlainText(text, { document: true }).slice(0, DRAWN_CHARACTERS)}
    </div>
  )
})

/** What is known of each value of a kind, as far as it has arrived. */
const Envelopes = memo(function Envelopes({ text, streaming }: { text: string; streaming: boolean }) {
  const islands = sourceIslands(scanContentSource(text, { streaming }))
  const values = islands.filter(({ islandType }) => islandType === 'json' || islandType === 'kind_json')
  if (values.length === 0) return <Mono>No value of a kind yet</Mono>
  return values.map(({ start, raw, complete }) => {
    // A new store and parser for each value on each render, so the result depends on the text
    // alone and nothing is left over from a shorter cut.
    const store = new RegionNodeStore()
    const parser = createKindParser({ schemas: SCHEMAS, onEvent: (event) => store.applyEvent(event) })
    parser.push(raw)
    // Only a complete value is ended. An open one is shown as the store has it after the
    // characters so far.
    if (complete) parser.end()
    const { root, nodeIndex } = store.buildEnvelope('')
    return <Mono key={start}>{JSON.stringify({ root, nodeIndex }, null, 2)}</Mono>
  })
})

const ReadableMarkdown = memo(function ReadableMarkdown({ text }: { text: string }) {
  return <Mono>{kindTextMarkdown(text)}</Mono>
})

/**
 * Takes a single string, since the cap is a slice of its characters.
 */
function Mono({ children }: { children: string }) {
  return (
    <div className="whitespace-pre-wrap font-mono text-code [overflow-wrap:anywhere]">
      {children.slice(0, DRAWN_CHARACTERS)}
    </div>
  )
}

export default function SourceText() {
  const [text, setText] = useState(SAMPLE)
  const arriving = useArrivingText(text)
  return (
    <>
      <Example
        title="An answer, cut while it arrives"
        note="Type or paste, and press “Stream”. Coloured cuts are protected; one with a dashed line is still open."
        className="flex-col items-stretch"
      >
        <Textarea
          mono
          rows={8}
          aria-label="Source text"
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
        <div className="flex flex-wrap gap-2">
          <Button variant="primary" onClick={arriving.isArriving ? arriving.finish : arriving.stream}>
            {arriving.isArriving ? 'Finish' : 'Stream'}
          </Button>
          <Button onClick={() => setText(SAMPLE)}>The sample</Button>
          <Button onClick={() => setText(HOSTILE.repeat(MEGABYTE / HOSTILE.length))}>
            A megabyte of unclosed tags
          </Button>
        </div>
      </Example>
      <div className="grid gap-x-8 gap-y-6 md:grid-cols-[3fr_2fr]">
        <Example title="Cuts" className="block">
          <Cuts text={arriving.text} streaming={arriving.isArriving} />
        </Example>
        <Example title="Plain text" className="block">
          <PlainText text={arriving.text} />
        </Example>
        <Example title="Readable markdown" className="block">
          <ReadableMarkdown text={arriving.text} />
        </Example>
        <Example title="Envelopes" className="block">
          <Envelopes text={arriving.text} streaming={arriving.isArriving} />
        </Example>
      </div>
    </>
  )
}
