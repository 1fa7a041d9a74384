import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'

/** Says that a row should be higher than the one before. */
export function NotAboveHint({ row, text }: { row: string; text: string }) {
  return (
    <InfoHint
      label={`${row}: not above the row before`}
      text={text}
      trigger={<TriangleAlertGlyph aria-hidden className="size-3.5 text-warning-ink" />}
    />
  )
}
