import { flag } from '@quendal/design-system/attributes'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { runReported } from '@quendal/design-system/press/run-reported'
import { isImeKey } from '@quendal/kit/keys'
import {
  type ComponentProps,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react'
import { afterLayersSettle } from './layers-settled'
import { Swatch, type SwatchProps } from './swatch'

export interface PresetColor {
  readonly value: string
  readonly label: string
}

interface CustomColor {
  readonly label?: string
  /** Asks in a dialog of our own instead of the system's. */
  readonly dialog?: boolean | { readonly title?: string; readonly cancelLabel?: string; readonly okLabel?: string }
}

export interface ColorSwatchRowProps extends Pick<SwatchProps, 'disabled' | 'className' | 'size' | 'aria-label'> {
  colors: readonly PresetColor[]
  value?: string | null
  onChange?(value: string, color: PresetColor): void
  /** Ends the row with a colour of one's own. */
  custom?: boolean | CustomColor
  /** Keeps room around it, inside a menu. */
  inset?: boolean
}

const HEX_COLOR = /^#[\da-f]{6}$/i
const CUSTOM_COLOR_WHEEL =
  'conic-gradient(from 90deg, #ef4444, #f59e0b, #eab308, #22c55e, #06b6d4, #3b82f6, #8b5cf6, #ec4899, #ef4444)'
const FIRST_CUSTOM_COLOR = '#c9a24a'

/** The place the key leads to among so many; nothing for another key. */
function placeAfter(event: KeyboardEvent<HTMLElement>, place: number, count: number): number | undefined {
  const forward = getComputedStyle(event.currentTarget).direction === 'rtl' ? 'ArrowLeft' : 'ArrowRight'
  switch (event.key) {
    case 'Home':
      return 0
    case 'End':
      return count - 1
    case 'ArrowDown':
    case forward:
      return (place + 1) % count
    case 'ArrowUp':
    case 'ArrowLeft':
    case 'ArrowRight':
      return (place - 1 + count) % count
  }
  return undefined
}

/** Preset colours to choose from. */
export function ColorSwatchRow({
  colors,
  value,
  onChange,
  disabled,
  className,
  size,
  custom = false,
  inset,
  'aria-label': name = 'Color',
}: ColorSwatchRowProps) {
  const row = useRef<HTMLDivElement>(null)
  const systemPicker = useRef<HTMLInputElement>(null)
  const chosen = colors.findIndex((color) => color.value.toLowerCase() === value?.toLowerCase())
  const { label: customLabel = 'Custom color', dialog = false } = typeof custom === 'object' ? custom : {}
  const customColor = custom && chosen < 0 && value && HEX_COLOR.test(value) ? value : undefined
  const count = colors.length + (custom ? 1 : 0)
  const tabStop = chosen >= 0 ? chosen : customColor ? colors.length : 0

  const takeCustom = (color: string) => onChange?.(color, { value: color, label: customLabel })

  function moveByKey(event: KeyboardEvent<HTMLElement>, place: number): void {
    const next = isImeKey(event) ? undefined : placeAfter(event, place, count)
    if (next === undefined) return
    event.preventDefault()
    row.current?.querySelectorAll<HTMLElement>('[data-orvek-swatch]')[next]?.focus()
    const preset = colors[next]
    if (preset) onChange?.(preset.value, preset)
  }

  async function askInDialog(pressed: Element): Promise<void> {
    const words = typeof dialog === 'object' ? dialog : {}
    const open = async () => {
      const { openColorPickerDialog } = await import('@quendal/design-system/color-picker')
      return openColorPickerDialog({ ...words, title: words.title ?? customLabel, value: customColor })
    }
    const menu = pressed.closest(`[role="menu"], ${MENU_PANEL}`)
    menu?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
    // The menu takes this row with it, which does not keep the colour from whoever asked for it.
    const color = await (menu ? afterLayersSettle(open) : open())
    if (color) takeCustom(color)
  }

  function askSystem(): void {
    try {
      systemPicker.current?.showPicker()
    } catch {
      // Some pages may not open it by themselves; a click always may.
      systemPicker.current?.click()
    }
  }

  const swatch = (place: number) => ({
    role: 'radio',
    size,
    disabled,
    tabIndex: place === tabStop ? 0 : -1,
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => moveByKey(event, place),
  })
  return (
    <div
      ref={row}
      role="radiogroup"
      aria-label={name}
      aria-disabled={disabled || undefined}
      data-orvek-color-swatch-row=""
      data-size={size}
      data-inset={flag(inset)}
      className={className}
    >
      {colors.map((color, place) => (
        <Swatch
          key={color.value}
          {...swatch(place)}
          label={color.label}
          selected={place === chosen}
          // Only ever a colour: as a background it could fetch a picture.
          style={{ backgroundColor: color.value }}
          onClick={() => onChange?.(color.value, color)}
        />
      ))}
      {custom && (
        <>
          <Swatch
            {...swatch(colors.length)}
            data-orvek-custom-color=""
            label={customColor ? `${customLabel} ${customColor}` : customLabel}
            selected={customColor !== undefined}
            fill={customColor ?? CUSTOM_COLOR_WHEEL}
            onClick={({ currentTarget }) => (dialog ? void runReported(() => askInDialog(currentTarget)) : askSystem())}
          />
          <SystemPicker ref={systemPicker} color={customColor} disabled={disabled} onPick={takeCustom} />
        </>
      )}
    </div>
  )
}

interface SystemPickerProps extends Pick<ComponentProps<'input'>, 'disabled'> {
  ref: RefObject<HTMLInputElement | null>
  color: string | undefined
  onPick(color: string): void
}

/** The hidden field whose picker is the system's own. */
function SystemPicker({ ref, color, disabled, onPick }: SystemPickerProps) {
  // Not a controlled field: a page that is slow to take a colour would set the open picker back.
  useLayoutEffect(() => {
    if (ref.current) ref.current.value = (color ?? FIRST_CUSTOM_COLOR).toLowerCase()
  }, [ref, color])

  const take = useEffectEvent((picked: string) => {
    if (HEX_COLOR.test(picked)) onPick(picked.toLowerCase())
  })
  // What React calls a change is each colour on the way.
  useEffect(() => {
    const field = ref.current
    const onFinal = () => field && take(field.value)
    field?.addEventListener('change', onFinal)
    return () => field?.removeEventListener('change', onFinal)
  }, [ref])
  return (
    <input
      ref={ref}
      type="color"
      className="sr-only"
      tabIndex={-1}
      aria-hidden
      disabled={disabled}
      defaultValue={FIRST_CUSTOM_COLOR}
      onInput={({ currentTarget: { value } }) => {
        if (HEX_COLOR.test(value) && value.toLowerCase() !== color?.toLowerCase()) onPick(value.toLowerCase())
      }}
    />
  )
}
