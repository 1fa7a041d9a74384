/*
 * Shows a kind's data in a JSON viewer, with a button that leads back to the view and the extra
 * options among the viewer's actions.
 */
import { Button } from '@quendal/design-system/control-button'
import { ArrowLeftGlyph } from '@quendal/icons/glyphs'
import { JsonViewer } from '@quendal/rich-content/blocks/app-bindings/json-viewer'
import type { KindChatOption } from './controls'

const MAX_HEIGHT_PX = 480

interface RawDataProps {
  kind: string
  source: string | undefined
  /** What the source holds; the source itself when it is no JSON. */
  value: unknown
  options: readonly KindChatOption[]
  onBack(): void
}

/** A kind's data in place of its view. */
export function RawData({ kind, source, value, options, onBack }: RawDataProps) {
  // A value equal to the source means that it didn't parse, so "{not json" goes to the viewer as
  // text and parsed data as a value. Options keep their fields, except that run is passed as
  // onSelect.
  return (
    <div data-kind-source="explicit" data-kind-chat-raw={kind}>
      <JsonViewer
        {...(value === source ? { text: source } : { value })}
        label={kind}
        maxHeight={MAX_HEIGHT_PX}
        moreActions={options.map(({ run, ...option }) => ({ ...option, onSelect: run }))}
        leading={
          <Button
            variant="quiet"
            icon={<ArrowLeftGlyph />}
            aria-label="Back to the shape"
            title="Back to the shape"
            onClick={onBack}
          />
        }
      />
    </div>
  )
}
