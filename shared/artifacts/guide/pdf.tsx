import { IconButton } from '@quendal/design-system/icon-button'
import { PrinterGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'

const PRINT = 'Print / Save as PDF'
const SAVING = 'Saving…'

interface PdfActionProps {
  saving: boolean
  onSave(): Promise<void>
}

export const PdfButton = ({ saving, onSave }: PdfActionProps) => (
  <IconButton icon={PrinterGlyph} tooltip={saving ? SAVING : PRINT} disabled={saving} onClick={onSave} />
)

export const pdfRow = ({ saving, onSave }: PdfActionProps): MenuItem => ({
  key: 'print',
  label: saving ? SAVING : PRINT,
  icon: PrinterGlyph,
  disabled: saving,
  showToast: false,
  action: onSave,
})
