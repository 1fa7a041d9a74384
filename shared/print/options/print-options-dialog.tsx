/*
 * Puts the one form of print options into the frame that suits the screen. On wider screens that
 * is a dialog, on phones a sheet whose code is loaded on demand. Both frames get the same props,
 * and closing goes through onOpenChange, so the owner of the open state decides.
 */
import {
  Dialog,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
} from '@quendal/design-system/dialog'
import { PrinterGlyph } from '@quendal/icons/glyphs'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { useIsMobile } from '@quendal/kit/media-query'
import { Suspense, useState } from 'react'
import { PrintOptions, type PrintOptionsDialogProps } from './print-options'
import type { PrintOptionsSheetProps } from './print-options-sheet'

/**
 * The lazy loader expects a default export, so the named one is passed on as such.
 */
const PrintOptionsSheet = /* @__PURE__ */ lazyWithRecovery<PrintOptionsSheetProps>(async () => ({
  default: (await import('./print-options-sheet')).PrintOptionsSheet,
}))

/** Asks for the format and the settings of a print: in a dialog, or on phones in a sheet. */
export function PrintOptionsDialog<Data, Result>(props: PrintOptionsDialogProps<Data, Result>) {
  const { printer, open, onOpenChange } = props
  const isPhone = useIsMobile()
  // Stays true after the first opening on a phone, so that the sheet remains mounted when open
  // turns false and its frame can handle the closing itself.
  const [wasSheet, setWasSheet] = useState(false)
  // Set while rendering, so the sheet comes with this very opening. The check of wasSheet keeps
  // this from repeating endlessly.
  if (open && isPhone && !wasSheet) setWasSheet(true)
  if (isPhone) {
    return (
      wasSheet && (
        <Suspense fallback={null}>
          <PrintOptionsSheet {...(props as PrintOptionsSheetProps)} />
        </Suspense>
      )
    )
  }
  return (
    <Dialog modal open={open} onOpenChange={onOpenChange}>
      <DialogContent size="sm" mobileSheet={false}>
        <DialogHeader>
          <DialogTitle icon={<PrinterGlyph />}>{printer.label}</DialogTitle>
          <DialogDescription className="sr-only">Choose a print format and options for this content.</DialogDescription>
        </DialogHeader>
        <PrintOptions
          {...props}
          onClose={() => onOpenChange(false)}
          draw={(options, buttons) => (
            <>
              {options}
              <DialogFooter>{buttons}</DialogFooter>
            </>
          )}
        />
      </DialogContent>
    </Dialog>
  )
}
