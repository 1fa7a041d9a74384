// The form of the print options on phones, loaded when they first open there.
import { BottomSheet, BottomSheetBody, BottomSheetFooter, BottomSheetHeader } from '@quendal/design-system/bottom-sheet'
import { Button } from '@quendal/design-system/control-button'
import { XGlyph } from '@quendal/icons/glyphs'
import { PrintOptions, type PrintOptionsDialogProps } from './print-options'

/**
 * The data is unknown here because a lazily loaded component has one fixed props type. The dialog,
 * which is generic, casts its props to this one.
 */
export type PrintOptionsSheetProps = PrintOptionsDialogProps<unknown>

/**
 * Shows the same form as the dialog and differs only in where draw puts the two parts: the options
 * in the body, the buttons in the footer.
 */
export function PrintOptionsSheet(props: PrintOptionsSheetProps) {
  const { printer, open, onOpenChange } = props
  // Used by the cross in the header and by the form once a print has ended.
  const close = () => onOpenChange(false)
  return (
    <BottomSheet open={open} onOpenChange={onOpenChange} title={printer.label} surface="solid">
      <BottomSheetHeader
        title={printer.label}
        trailing={
          <Button variant="quiet" placement="sheet-close" aria-label="Close" icon={<XGlyph />} onClick={close} />
        }
      />
      <PrintOptions
        {...props}
        onClose={close}
        draw={(options, buttons) => (
          <>
            <BottomSheetBody className="px-4 pb-4">{options}</BottomSheetBody>
            <BottomSheetFooter>{buttons}</BottomSheetFooter>
          </>
        )}
      />
    </BottomSheet>
  )
}
