import { Button } from '@quendal/design-system/control-button'
import { Switch } from '@quendal/design-system/switch'
import type { Block } from '@quendal/rich-content/block'
import { BlockLoadingFrame } from '@quendal/rich-content/blocks/failures'
import { BlockGuard } from '@quendal/rich-content/blocks/failures/block-guard'
import { registerKindHost, useHostCapability } from '@quendal/rich-content/host'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { registerPlainBlockViews } from '@quendal/rich-content/renderer/views/plain'
import { Suspense, use, useEffect, useLayoutEffect, useState } from 'react'
import { Example } from '../example'
import { SAMPLE_BLOCKS } from './blocks'

const WITHOUT_VIEWS = 'withoutPlainViews'
// A view that was drawn once stays loaded, so this takes another page.
const query = new URLSearchParams(location.search)
const hasPlainViews = !query.has(WITHOUT_VIEWS)
if (hasPlainViews) registerPlainBlockViews()

function otherPage(): string {
  const other = new URLSearchParams(query)
  if (hasPlainViews) other.set(WITHOUT_VIEWS, '1')
  else other.delete(WITHOUT_VIEWS)
  return `?${other}`
}

type Fault = 'throws' | 'hangs' | 'unknown'
const FAULTS: readonly (readonly [Fault, string])[] = [
  ['throws', 'Throw'],
  ['hangs', 'Hang'],
  ['unknown', 'Unknown type'],
]

const never = new Promise<never>(() => {})

function Broken({ fault }: { fault: Fault }): never {
  if (fault === 'hangs') use(never)
  throw new Error('This view throws on purpose.')
}

const PIECES = 40
const PIECE_MS = 120

/** Lets the text arrive in pieces, from the moment that it is asked to. */
function useStream(content: string) {
  const [pieces, setPieces] = useState(PIECES)
  const isStreaming = pieces < PIECES
  useEffect(() => {
    if (!isStreaming) return
    const timer = setInterval(() => setPieces((count) => count + 1), PIECE_MS)
    return () => clearInterval(timer)
  }, [isStreaming])
  const arrived = content.slice(0, Math.ceil((content.length * pieces) / PIECES))
  return { isStreaming, arrived, start: () => setPieces(1) }
}

const nothing = () => {}

function BlockRow({ sample, index }: { sample: Block; index: number }) {
  const [content, setContent] = useState(sample.content)
  const [fault, setFault] = useState<Fault>()
  const { isStreaming, arrived, start } = useStream(content ?? '')
  const block: Block = {
    ...sample,
    type: fault === 'unknown' ? `${sample.type}_of_tomorrow` : sample.type,
    ...(content !== undefined && { content: arrived, isStreamingBlock: isStreaming }),
  }
  const isBroken = fault === 'throws' || fault === 'hangs'
  return (
    <div className="grid min-w-0 items-start gap-3 border-border border-t pt-3 md:grid-cols-2">
      <div className="flex min-w-0 flex-col gap-2">
        <div className="flex flex-wrap gap-1">
          <Button disabled={!content || isStreaming} onClick={start}>
            Stream
          </Button>
          {FAULTS.map(([name, label]) => (
            <Button
              key={name}
              aria-pressed={fault === name}
              onClick={() => setFault(fault === name ? undefined : name)}
            >
              {label}
            </Button>
          ))}
        </div>
        <pre className="whitespace-pre-wrap font-mono text-footnote text-label-secondary [overflow-wrap:anywhere]">
          {JSON.stringify(block, null, 1)}
        </pre>
      </div>
      <div className="min-w-0">
        {isBroken ? (
          <BlockGuard key={fault} blockType={sample.type} source={content}>
            <Suspense fallback={<BlockLoadingFrame family={sample.type} minHeight={96} />}>
              <Broken fault={fault} />
            </Suspense>
          </BlockGuard>
        ) : (
          <SafeBlockRenderer
            index={index}
            block={block}
            isStreamActive={isStreaming}
            onContentChange={nothing}
            replaceBlockContent={(_, after) => setContent(after)}
          />
        )}
      </div>
    </div>
  )
}

/** Every type of block with a record on the left and its view on the right. */
export function BlockWorkbench() {
  const [chosen, setChosen] = useState<boolean>()
  const isUnified = useHostCapability('unifiedBlocks') === true
  const [showsFrames, setShowsFrames] = useState(false)
  const [group, setGroup] = useState('Text')
  useLayoutEffect(
    () => registerKindHost({ unifiedBlocks: chosen, app: showsFrames ? { useMachineFramesVisible: () => true } : {} }),
    [chosen, showsFrames],
  )
  return (
    <Example
      title="Every block"
      note="Change a record’s text in its view, let it arrive slowly, or let its view fail."
      className="flex-col items-stretch gap-4"
    >
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2 text-callout">
        <Switch checked={isUnified} onCheckedChange={setChosen} aria-label="Unified blocks" />
        Unified blocks
        <Switch checked={showsFrames} onCheckedChange={setShowsFrames} aria-label="Machine frames" />
        Machine frames
        <a className="underline" href={otherPage()}>
          {hasPlainViews ? 'Without the plain views' : 'With the plain views'}
        </a>
      </div>
      <div className="flex flex-wrap gap-1">
        {Object.keys(SAMPLE_BLOCKS).map((name) => (
          <Button key={name} aria-pressed={group === name} onClick={() => setGroup(name)}>
            {name}
          </Button>
        ))}
      </div>
      {SAMPLE_BLOCKS[group]?.map((sample, index) => (
        <BlockRow
          // biome-ignore lint/suspicious/noArrayIndexKey: the samples stay where they are. Host hooks are chosen once.
          key={`${group} ${index} ${isUnified} ${showsFrames}`}
          sample={sample}
          index={index}
        />
      ))}
    </Example>
  )
}
