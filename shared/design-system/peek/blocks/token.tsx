/*
 * Draws a button that shows a token and copies it when pressed, swapping its glyph and its label
 * for a moment afterwards.
 */
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'

const FLASH_MS = 1400

/** A text that a press copies. */
export function PeekToken({ token }: { token: string }) {
  const { copied, copies, flash } = useCopyFlash(FLASH_MS)
  const verb = copied ? 'Copied' : 'Copy'
  return (
    <Button
      variant="quiet"
      size="sm"
      className="gap-1.5 self-start bg-fill-secondary font-mono font-normal text-footnote"
      aria-label={`${verb} ${token}`}
      title={verb}
      iconEnd={
        copied ? (
          <CopiedCheck copies={copies} className="text-success-ink" />
        ) : (
          <CopyGlyph className="text-muted-foreground" />
        )
      }
      onClick={(event) => {
        // Keeps the press from also triggering a handler on a row or card around the button.
        event.stopPropagation()
        // The flash waits for the copy to report success, so a copy that reports failure never
        // reads as "Copied".
        void copyTextToClipboard(token).then((done) => done && flash())
      }}
    >
      {token}
    </Button>
  )
}
