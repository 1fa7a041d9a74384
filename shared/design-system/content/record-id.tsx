/*
 * Draws a record id as short, selectable text next to a button that copies the full value, or a
 * placeholder when there is none. A press on the button awaits the clipboard, and the outcome
 * either flashes a check mark on that button or raises an error toast.
 */
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { displayId } from '@quendal/kit/format'
import { NO_VALUE } from '@quendal/kit/no-value'
import { toast } from '@quendal/kit/notify'

export interface RecordIdProps {
  value: string | null | undefined
  /** What it is the id of. */
  label?: string
}

/**
 * Adds "ID" unless the label already ends in id, uuid or key: "Order" becomes "Order ID",
 * "order_id" stays as it is, and no label at all gives just "ID".
 */
function nounOf(label = ''): string {
  const words = label.trim()
  return /(?:\b(?:id|uuid|key)|_id|_key)$/i.test(words) ? words : `${words} ID`.trim()
}

/** A record's id in its short form, with a button that copies the whole. */
export function RecordId({ value, label }: RecordIdProps) {
  const { copied, copies, flash } = useCopyFlash()
  // An empty string counts as no value too. The return stands below the hook because React needs
  // the same hooks called at every render.
  if (!value) return <span className="text-muted-foreground">{NO_VALUE}</span>

  const noun = nounOf(label)
  async function copy(id: string) {
    if (await copyTextToClipboard(id)) flash()
    else toast.error('Not copied', { description: noun })
  }
  return (
    // biome-ignore lint/a11y: no control; it only keeps presses from the row behind it.
    <span
      data-orvek-record-id=""
      data-orvek-cell-control=""
      className="inline-flex max-w-full items-center gap-0.5"
      onClick={(event) => event.stopPropagation()}
    >
      <code
        title={label ? `${noun}: ${value}` : value}
        className="select-all truncate font-mono text-footnote text-muted-foreground"
      >
        {displayId(value, 'auto')}
      </code>
      <Button
        variant="quiet"
        size="xs"
        aria-label={copied ? 'Copied' : `Copy ${noun}`}
        title={copied ? 'Copied' : `Copy ${noun}: ${value}`}
        icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
        onClick={() => void copy(value)}
      />
    </span>
  )
}
