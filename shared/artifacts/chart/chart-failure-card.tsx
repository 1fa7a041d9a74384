import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { Button } from '@quendal/design-system/control-button'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { ReportBlockFailure } from '@quendal/rich-content/blocks/failures/report-block-failure'

interface ChartFailureCardProps {
  error: string
  source: string
  /** The source is shown. */
  show: boolean
  onToggle(): void
}

/** Says why a chart can't be drawn, with all that was written of it. */
export const ChartFailureCard = ({ error, source, show, onToggle }: ChartFailureCardProps) => (
  <div role="alert" className="flex min-w-0 flex-col gap-1.5 py-2">
    <ReportBlockFailure blockType="chart" message={error} source={source} />
    <div className="flex gap-2 text-callout">
      <TriangleAlertGlyph className="orvek-line-icon text-warning-ink" aria-hidden />
      <div className="min-w-0 flex-1">
        <p>This chart could not be drawn</p>
        <p className="wrap-anywhere text-footnote text-label-secondary">{error}</p>
      </div>
    </div>
    <Button variant="link" className="self-start" aria-expanded={show} onClick={onToggle}>
      {show ? 'Hide source' : 'Show source'}
    </Button>
    {show && (
      <ChatClamp maxHeight={256}>
        <pre className="wrap-anywhere whitespace-pre-wrap rounded-md bg-fill-tertiary p-2 font-mono text-code">
          {source}
        </pre>
      </ChatClamp>
    )}
  </div>
)
