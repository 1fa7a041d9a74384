/*
 * Lets a person pick a colour by spectrum, hue slider or hex text. One draft holds both the HSV
 * colour and the text: the first two controls set the colour and rewrite the text, while typing
 * sets the text and moves the colour only once it is valid. The draft leaves the dialog through
 * `onOk` alone, as lower-case hex.
 */
import { Button } from '@quendal/design-system/control-button'
import { Dialog, DialogContent, DialogFooter, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { Field } from '@quendal/design-system/fields'
import { useState } from 'react'
import { type Hsv, hexToHsv, hsvToHex, isHexColor } from './hsv'
import { Spectrum } from './spectrum'

const DEFAULT_COLOR = '#4285f4'

export interface ColorPickerOptions {
  /** "#" and six hex digits. */
  value?: string | null
  title?: string
  cancelLabel?: string
  okLabel?: string
  /** The accessible names of the three controls. */
  labels?: { spectrum?: string; hue?: string; hex?: string }
}

export interface ColorPickerDialogProps extends ColorPickerOptions {
  /**
   * The parent owns this: OK and Cancel only call back, and the dialog stays until `open` turns
   * false.
   */
  open: boolean
  onCancel: () => void
  onOk: (value: string) => unknown
}

/** The text may be no colour while it is typed; the colour then stays where it was. */
function draftOf(value: ColorPickerOptions['value']): { color: Hsv; text: string } {
  // A missing or invalid value starts the draft at the default colour.
  const text = isHexColor(value) ? value.toLowerCase() : DEFAULT_COLOR
  return { color: hexToHsv(text), text }
}

export function ColorPickerDialog({
  open,
  value,
  title = 'Pick a color',
  cancelLabel = 'Cancel',
  okLabel = 'OK',
  labels,
  onCancel,
  onOk,
}: ColorPickerDialogProps) {
  const [{ color, text }, setDraft] = useState(() => draftOf(value))
  const [wasOpen, setWasOpen] = useState(open)
  // Each opening starts from the current `value`, so a cancelled draft doesn't come back. Setting
  // state during the render makes React render again before the old draft is painted, and noting
  // `wasOpen` keeps that from looping. A `value` that changes while the dialog is open leaves the
  // draft alone.
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) setDraft(draftOf(value))
  }

  // The HSV is kept as it was given, not read back from the hex, because a grey has no hue in hex
  // and the slider would lose its place.
  const setColor = (next: Hsv) => setDraft({ color: next, text: hsvToHex(next) })

  function setText(typed: string): void {
    // Exactly one "#" leads the text: "ff0000" and "##ff0000" both become "#ff0000", and an
    // emptied field shows "#".
    const next = `#${typed.trim().replace(/^#+/, '')}`
    setDraft({ color: isHexColor(next) ? hexToHsv(next) : color, text: next })
  }

  return (
    <Dialog open={open} onOpenChange={(next) => next || onCancel()}>
      <DialogContent data-orvek-color-picker="" padding="compact" className="max-w-80">
        <DialogHeader>
          <DialogTitle size="md">{title}</DialogTitle>
        </DialogHeader>
        <Spectrum color={color} name={labels?.spectrum ?? 'Saturation and brightness'} onChange={setColor} />
        <input
          type="range"
          data-orvek-color-hue=""
          aria-label={labels?.hue ?? 'Hue'}
          dir="ltr"
          min={0}
          max={359}
          step={1}
          value={Math.round(color.h)}
          onChange={({ target }) => setColor({ ...color, h: target.valueAsNumber })}
        />
        <div className="flex items-center gap-2">
          <span
            className="size-8 shrink-0 rounded-control inset-ring inset-ring-fill-tertiary"
            style={{ backgroundColor: hsvToHex(color) }}
          />
          <Field
            data-orvek-color-hex=""
            aria-label={labels?.hex ?? 'Hex'}
            className="min-h-8"
            dir="ltr"
            fill
            mono
            maxLength={7}
            spellCheck={false}
            value={text}
            onChange={({ target }) => setText(target.value)}
          />
        </div>
        <DialogFooter>
          <Button variant="quiet" onClick={() => onCancel()}>
            {cancelLabel}
          </Button>
          <Button
            variant="primary"
            className="min-w-16"
            disabled={!isHexColor(text)}
            onClick={() => onOk(text.toLowerCase())}
          >
            {okLabel}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  )
}
