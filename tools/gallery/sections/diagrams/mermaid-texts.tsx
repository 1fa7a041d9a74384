/*
 * Feeds Mermaid blocks with texts that are hard to draw: one that arrives in pieces, and others
 * that are broken, foreign, very long or point to other sites. The parcel text serves the stream
 * and the pair side by side, where the same content differs in version and metadata only.
 */
import { Button } from '@quendal/design-system/control-button'
import MermaidBlock from '@quendal/diagrams/mermaid/block'
import { registerKindHost } from '@quendal/rich-content/host'
import { Example } from '../../example'
import { MERMAID_HOST } from '../../samples/mermaid-host'
import { useStream } from '../../samples/use-stream'

export const title = 'Mermaid: arriving, broken and hostile texts'

// The spread comes last, so a member of the same name in MERMAID_HOST would win.
registerKindHost({ unifiedBlocks: true, ...MERMAID_HOST })

const PARCEL = `---
title: A parcel's way
---
flowchart TD
  A[Order] --> B{In stock?}
  B -->|yes| C[Pack]
  B -->|no| D[Order more]
  D --> C
  C --> E[Send]
  E --> F[Deliver]`

/**
 * The long word is 21 letters repeated 24 times, 504 in a row without a place to break. The last
 * text repeats a line of 10 characters 6,000 times, which makes 60,013 with its first line.
 */
const TEXTS = {
  'With slips that are mended': '```mermaid\nflowchart LR\n- A[Tea (green)] —> B[“Two” cups]\nB -> end\n```',
  'That nobody can read': 'flowchart TD\n  A[Order --> \n  ]]] B {{{',
  'In other languages': 'flowchart LR\n  A[اطلب الشاي] --> B[你好世界，请喝茶] --> C[Größe & Maß]',
  'That reaches out': `flowchart LR
  A[A link] --> B@{ img: "https://elsewhere.example/pixel.png", label: "A foreign picture", h: 60, w: 60 }
  click A href "https://northwind.example"`,
  'With a long word': `flowchart TD\n  A[${'Donaudampfschifffahrt'.repeat(24)}] --> B[End]`,
  'Too long': `flowchart TD\n${'  A --> B\n'.repeat(6000)}`,
} as const

const PIECE = 4

function Arriving() {
  const { arrived, streams, start } = useStream(PARCEL, PIECE)
  return (
    <>
      <Button onClick={start}>Let it arrive</Button>
      <MermaidBlock className="w-full" content={arrived} isStreamActive={streams} />
    </>
  )
}

export default () => (
  <>
    <Example title="Piece by piece">
      <Arriving />
    </Example>
    <Example title="One text in two places" className="grid grid-cols-1 items-start sm:grid-cols-2">
      <MermaidBlock content={PARCEL} artifactVersion={3} />
      <MermaidBlock content={PARCEL} metadata={{ look: 'handDrawn' }} />
    </Example>
    {Object.entries(TEXTS).map(([what, text]) => (
      <Example key={what} title={what} className="block">
        <MermaidBlock content={text} />
      </Example>
    ))}
  </>
)
