import { type ContentIrRenderHost, ContentIrRenderProvider } from '@quendal/content-ir/components'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { ShimmerText } from '@quendal/design-system/loaders'
import { InfoGlyph } from '@quendal/icons/glyphs'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { sharedContext } from '@quendal/kit/shared-context'
import { useKindFloor } from '@quendal/rich-content/blocks/kind-views/kind-floor'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { readHostCapability, useHostCapability, warnHostMissing } from '@quendal/rich-content/host'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { componentRegistry, kindRegistry } from '@quendal/rich-content/kinds/registries'
import { loadSafeBlockRenderer } from '@quendal/rich-content/late-parts'
import { type ReactNode, Suspense, use } from 'react'
import { BlockSource } from '../plain-faces'
import { StagedTurnHold } from '../staged-reveal'

const LateBlock = lazyWithRecovery(loadSafeBlockRenderer, { missing: BlockSource })

const nothing = () => {}

function BareValue({ value, kind }: { value: unknown; kind?: string | null }) {
  const floor = useKindFloor(value, kind)
  if (floor) return floor
  return (
    <pre data-bare-content-ir-value="" className="whitespace-pre-wrap font-mono text-footnote [overflow-wrap:anywhere]">
      {typeof value === 'string' ? value : readableJson(value)}
    </pre>
  )
}

const renderValue: ContentIrRenderHost['renderValue'] = ({ value, kind, note, footer }) => {
  const floor = <BareValue value={value} kind={kind} />
  const StructuredValueView = readHostCapability('app')?.StructuredValueView
  if (!StructuredValueView) return floor
  const given = { ...(note !== undefined && { note }), ...(footer !== undefined && { footer }) }
  return (
    <HostBoundary what="view of structured values" part={StructuredValueView} fallback={floor}>
      <StructuredValueView value={value} kind={kind} {...given} />
    </HostBoundary>
  )
}

/** What draws the blocks and values of kinds on a page that has nothing of its own for it. */
export const bareContentIrHost: ContentIrRenderHost = {
  platform: 'web',
  kinds: kindRegistry,
  components: componentRegistry,
  reportError: captureRichContentError,
  renderBlock: (block) => (
    <Suspense fallback={<StagedTurnHold />}>
      <LateBlock block={block} index={0} replaceBlockContent={nothing} handleOpenEditor={nothing} />
    </Suspense>
  ),
  renderValue,
  renderShimmer: (text) => <ShimmerText text={text} className="type-meta text-footnote" />,
  renderNotice: (notice) => (
    <div className="flex items-start gap-2 rounded-md border border-warning/50 bg-warning/5 px-2.5 py-1.5 text-footnote text-warning-ink [overflow-wrap:anywhere]">
      <InfoGlyph className="mt-px size-3.5 shrink-0" />
      <div className="min-w-0">{notice}</div>
    </div>
  ),
}

const HostOfPartContext = sharedContext<ContentIrRenderHost | undefined>(
  '@quendal/rich-content/content-ir-host-of-part',
  undefined,
)

/** Around everything that draws kinds. */
export function ContentIrHostBoundary({ children }: { children?: ReactNode }) {
  const ofPart = use(HostOfPartContext)
  const ofPage = useHostCapability('contentIrHost')
  if (!ofPage) warnHostMissing('contentIrHost', "kinds render through the package's bare host (plain value floor)")
  return <ContentIrRenderProvider host={ofPart ?? ofPage ?? bareContentIrHost}>{children}</ContentIrRenderProvider>
}

interface PartProps {
  /** Draws all that is inside, in place of the page's own host. */
  host: ContentIrRenderHost
  children?: ReactNode
}

/** A part of the page that may do more than the rest. */
export const ContentIrHostOfPart = ({ host, children }: PartProps) => (
  <HostOfPartContext value={host}>
    <ContentIrHostBoundary>{children}</ContentIrHostBoundary>
  </HostOfPartContext>
)

/** Around what such a part shows of others: it is drawn as on the rest of the page. */
export function OutsideContentIrPart({ children }: { children?: ReactNode }) {
  if (!use(HostOfPartContext)) return children
  return (
    <HostOfPartContext value={undefined}>
      <ContentIrHostBoundary>{children}</ContentIrHostBoundary>
    </HostOfPartContext>
  )
}
