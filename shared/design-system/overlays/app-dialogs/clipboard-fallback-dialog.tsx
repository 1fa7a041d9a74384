import { Button } from '@quendal/design-system/button'
import { Input } from '@quendal/design-system/control-input'
import { Textarea } from '@quendal/design-system/control-textarea'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { DialogFooter } from '@quendal/design-system/dialog'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { useEffect, useRef, useState } from 'react'
import { DialogFrame } from './dialog-frame'
import { DIALOG_FIELD_CLASS, focusAndSelect, focusFirstField, selectOnFocus } from './form-parts'

const LONGEST_ONE_LINE = 120
const SELECT_AFTER_MS = 30
const COPIED_MS = 2000

export interface ClipboardFallbackDialogProps {
  open: boolean
  onOpenChange(open: boolean): void
  /** The text to copy; any text, not only an address. */
  url: string
  title?: string
  description?: string
}

/** Shows a text that the browser refused to copy, selected, so that the person's own keys can. */
export function ClipboardFallbackDialog(props: ClipboardFallbackDialogProps) {
  const {
    open,
    url,
    title = 'Copy link',
    description = 'Press Cmd/Ctrl+C to copy, or use the Copy button below.',
  } = props
  const close = () => props.onOpenChange(false)
  return (
    <DialogFrame
      size="sm"
      open={open}
      onCloseRequest={close}
      title={title}
      description={description}
      onOpenAutoFocus={focusFirstField}
    >
      <CopyByHand key={String(open)} open={open} text={url} name={title} onClose={close} />
    </DialogFrame>
  )
}

/** Mounted for one opening, and with it go its marks. */
function CopyByHand({ open, text, name, onClose }: { open: boolean; text: string; name: string; onClose(): void }) {
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const { copied, flash } = useCopyFlash(COPIED_MS)
  const [blocked, setBlocked] = useState(false)

  // Once more after whatever opened the dialog, a menu for instance, has handed the keyboard back.
  useEffect(() => {
    if (!open) return
    const timer = setTimeout(() => focusAndSelect(field.current), SELECT_AFTER_MS)
    return () => clearTimeout(timer)
  }, [open])

  async function copy() {
    const done = await copyTextToClipboard(text)
    setBlocked(!done)
    if (done) flash()
    else focusAndSelect(field.current)
  }

  const shown = { ref: field, value: text, readOnly: true, mono: true, 'aria-label': name, onFocus: selectOnFocus }
  const isLong = /[\r\n]/.test(text) || text.length > LONGEST_ONE_LINE
  const showsCopied = copied && !blocked
  return (
    <>
      <div className="flex flex-col gap-2">
        {isLong ? <Textarea {...shown} rows={8} /> : <Input {...shown} className={DIALOG_FIELD_CLASS} />}
        {blocked && (
          <p role="status" className="text-callout text-destructive-ink">
            Still blocked. Press Cmd/Ctrl+C to copy.
          </p>
        )}
      </div>
      <DialogFooter>
        <Button type="button" variant="outline" onClick={onClose}>
          Close
        </Button>
        <Button type="button" className="min-w-28" onClick={() => void copy()}>
          {showsCopied ? <CheckGlyph /> : <CopyGlyph />}
          {showsCopied ? 'Copied' : 'Copy'}
        </Button>
      </DialogFooter>
    </>
  )
}
