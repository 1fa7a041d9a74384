import { Button } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { type CanvasPresentation, CanvasPresentationProvider } from '@quendal/rich-content/canvas'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { FIXED_TYPE_OF_BLOCK } from '@quendal/rich-content/renderer/presentation/table'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import { useStream } from '../../samples/use-stream'
import { type OpenedInCanvas, registerArtifactsHost } from './host'
import { ARTIFACT_SAMPLES, type ArtifactSample, blockOf } from './sample'

export const title = 'Artifacts'

const PIECE = 12

const CANVASES = {
  wide: { isNarrow: false, width: 960, height: 600 },
  narrow: { isNarrow: true, width: 360, height: 640 },
  upright: { isNarrow: false, width: 640, height: 860, orientation: 'portrait' },
} as const satisfies Record<string, Partial<CanvasPresentation>>

type Shape = keyof typeof CANVASES

/** One message for each sample, so that each keeps a state of its own. */
const messageOf = (sample: ArtifactSample) =>
  `00000000-0000-4000-8000-${String(ARTIFACT_SAMPLES.indexOf(sample) + 1).padStart(12, '0')}`

function Canvas({ shape, opened }: { shape: Shape; opened: OpenedInCanvas }) {
  const presentation: CanvasPresentation = { isFullscreen: false, ...CANVASES[shape] }
  const { width, height } = presentation
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
    <section className="w-full overflow-auto" aria-label="Canvas" tabIndex={0}>
      <div className="overflow-auto rounded-group border border-border" style={{ width, height }}>
        <CanvasPresentationProvider value={presentation}>
          <ArtifactStageView mode="canvas" {...opened} />
        </CanvasPresentationProvider>
      </div>
    </section>
  )
}

/** The artifact in an answer, and in a canvas of the shape below it. */
export function SampleArtifact({ sample, shape }: { sample: ArtifactSample; shape?: Shape }) {
  const [whole, setWhole] = useState(sample.content)
  const { arrived, streams, start } = useStream(whole, PIECE)
  const [opened, setOpened] = useState<OpenedInCanvas>()
  const [isReady, setReady] = useState(false)
  useEffect(() => {
    const takeBack = registerArtifactsHost(setOpened)
    setReady(true)
    return takeBack
  }, [])
  if (!isReady) return null

  const messageId = messageOf(sample)
  const block = blockOf({ ...sample, content: whole }, arrived)
  const name = sample.type === 'artifact' ? String(sample.metadata?.artifactType) : sample.type
  const canvasType = sample.canvasType ?? FIXED_TYPE_OF_BLOCK.get(name)?.canvasType
  const inCanvas =
    opened ?? (canvasType && { canvasType, raw: whole, metadata: sample.metadata, messageId, blockIndex: 0 })
  return (
    <>
      <Button className="self-start" disabled={streams} onClick={start}>
        Let it arrive
      </Button>
      <div data-answer="" className="w-full min-w-0">
        <SafeBlockRenderer
          index={0}
          block={block}
          messageId={messageId}
          conversationId="gallery"
          isStreamActive={streams}
          onContentChange={() => {}}
          replaceBlockContent={(_, next) => setWhole(next)}
        />
      </div>
      {(shape || opened) && inCanvas && <Canvas shape={shape ?? 'wide'} opened={inCanvas} />}
    </>
  )
}

const SHAPES = [
  { value: 'none', label: 'No canvas' },
  { value: 'wide', label: 'Wide' },
  { value: 'narrow', label: 'Narrow' },
  { value: 'upright', label: 'Upright' },
]

function EveryArtifact() {
  const [sample, setSample] = useState(ARTIFACT_SAMPLES[0])
  const [shape, setShape] = useState('none')
  return (
    <Example
      title="Every artifact"
      note="Let it arrive, use it, and reload the page: what was done is still there, in the canvas too."
      className="flex-col items-start gap-4"
    >
      <div className="flex flex-wrap gap-1">
        {ARTIFACT_SAMPLES.map((each) => (
          <Button key={each.title} pressed={each === sample} onClick={() => setSample(each)}>
            {each.title}
          </Button>
        ))}
      </div>
      <SegmentedControl aria-label="Canvas" value={shape} onValueChange={setShape} data={SHAPES} />
      {sample && (
        <SampleArtifact key={sample.title} sample={sample} shape={shape === 'none' ? undefined : (shape as Shape)} />
      )}
    </Example>
  )
}

export default function Artifacts() {
  return (
    <>
      <EveryArtifact />
      <Example title="One that can’t be drawn" note="Nobody loses what was written." className="block">
        <UnreadableArtifact
          canvasType="decision-tree"
          reason="Its text could not be read."
          source={'{"question": "Does the tide turn before four?", "yes": {"action": "Leave at three"'}
          onRetry={() => {}}
        />
      </Example>
    </>
  )
}
