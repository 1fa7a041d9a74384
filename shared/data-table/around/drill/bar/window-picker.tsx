/*
 * Shows the question's time window on a button and lets it be changed through a menu of presets,
 * an entry for all time and one for a custom range. Presets and all time go straight to
 * onQuestionChange. The custom entry instead opens a panel in a popover anchored to the same
 * button, and the question changes only when that panel applies a range. The menu closes as the
 * panel opens, so a ref carries word between the two about where focus may go.
 */
import type { DrillQuestion } from '@quendal/data-table/rules/drill/question'
import { DRILL_WINDOWS, shortWindowLabel, windowLabel, windowTitle } from '@quendal/data-table/rules/drill/windows'
import { Button } from '@quendal/design-system/control-button'
import { DropdownMenuRadioGroup, DropdownMenuRadioItem } from '@quendal/design-system/dropdown-menu'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuLabel,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { Popover, PopoverAnchor } from '@quendal/design-system/popover'
import { CalendarGlyph, ChevronDownGlyph } from '@quendal/icons/glyphs'
import { useRef, useState } from 'react'
import { CustomWindowPanel } from './custom-window-panel'

/**
 * Radio values for the two choices that aren't presets. They share one group with the presets, so
 * neither word may occur among them.
 */
const ALL = 'all'
const CUSTOM = 'custom'

interface WindowPickerProps {
  question: DrillQuestion
  onQuestionChange(question: DrillQuestion): void
  /** What the window is of, such as "Placed". */
  dimensionLabel: string
  presets?: readonly string[]
  allTime?: boolean
  customRange?: boolean
}

/** Narrows the question to a stretch of time. */
export function WindowPicker(props: WindowPickerProps) {
  const {
    question,
    onQuestionChange,
    dimensionLabel,
    presets = DRILL_WINDOWS,
    allTime = true,
    customRange = true,
  } = props
  const { window } = question
  const [isCustomOpen, setIsCustomOpen] = useState(false)
  // A ref, because it is set and read within event handlers and nothing drawn depends on it.
  const keepsFocusAway = useRef(false)
  const isPreset = Boolean(window) && presets.includes(window ?? '')
  // With presets of only "today", a window of "today" selects that item, another non-empty window
  // selects CUSTOM, and null selects ALL.
  const chosen = window ? (isPreset ? window : CUSTOM) : ALL
  const title = windowTitle(window)

  const choose = (value: string) => {
    // The comparison goes along with the window, as it has no meaning without a stretch of time.
    // The other choices leave compare as it was.
    if (value === ALL) onQuestionChange({ ...question, window: null, compare: null })
    else if (value !== CUSTOM) onQuestionChange({ ...question, window: value })
  }
  const openCustom = () => {
    // Has to be set before the menu closes, as onCloseAutoFocus reads it then.
    keepsFocusAway.current = true
    setIsCustomOpen(true)
  }
  return (
    <Popover open={isCustomOpen} onOpenChange={setIsCustomOpen}>
      <PopoverAnchor asChild>
        <span className="inline-flex min-w-0">
          <DeferredDropdownMenu>
            <DeferredDropdownMenuTrigger asChild>
              <Button
                variant="outline"
                data-orvek-drill-window=""
                icon={<CalendarGlyph />}
                iconEnd={<ChevronDownGlyph />}
                aria-label={`Window: ${title}, by ${dimensionLabel}`}
                title={title}
                className="min-w-0"
              >
                <span className="min-w-0 truncate">{shortWindowLabel(window)}</span>
              </Button>
            </DeferredDropdownMenuTrigger>
            <DeferredDropdownMenuContent
              align="start"
              onCloseAutoFocus={(event) => {
                // By default focus returns to the menu's button on closing, which would take it
                // away from the custom panel. Resetting the flag afterwards limits this to one
                // closing, so later ones return focus as usual.
                if (keepsFocusAway.current) event.preventDefault()
                keepsFocusAway.current = false
              }}
            >
              <DeferredDropdownMenuLabel>{dimensionLabel} within</DeferredDropdownMenuLabel>
              <DropdownMenuRadioGroup value={chosen} onValueChange={choose}>
                {allTime && (
                  <DropdownMenuRadioItem value={ALL} data-orvek-drill-window-option={ALL}>
                    {windowLabel(null)}
                  </DropdownMenuRadioItem>
                )}
                {presets.map((preset) => (
                  <DropdownMenuRadioItem key={preset} value={preset} data-orvek-drill-window-option={preset}>
                    {windowLabel(preset)}
                  </DropdownMenuRadioItem>
                ))}
                {customRange && (
                  <DropdownMenuRadioItem value={CUSTOM} data-orvek-drill-window-option={CUSTOM} onSelect={openCustom}>
                    {chosen === CUSTOM ? `Custom: ${shortWindowLabel(window)}` : 'Custom range…'}
                  </DropdownMenuRadioItem>
                )}
              </DropdownMenuRadioGroup>
            </DeferredDropdownMenuContent>
          </DeferredDropdownMenu>
        </span>
      </PopoverAnchor>
      {isCustomOpen && (
        <CustomWindowPanel
          window={window}
          onApply={(range) => {
            // The panel is mounted only while open, so closing discards whatever was entered in
            // it. Cancelling does the same without touching the question.
            setIsCustomOpen(false)
            onQuestionChange({ ...question, window: range })
          }}
          onCancel={() => setIsCustomOpen(false)}
        />
      )}
    </Popover>
  )
}
