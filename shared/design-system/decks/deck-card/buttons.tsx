// The buttons around a card: one on each edge that has an answer, and small round ones in the corners.
import { type DataAttributes, flag, type Word } from '@quendal/design-system/attributes'
import type { EdgeButtons as EdgeRefs } from '@quendal/design-system/deck-hand'
import { DECK_DIRECTIONS, type Direction } from '@quendal/design-system/deck-rules/directions'
import type { EdgeMap } from '@quendal/design-system/deck-rules/records'
import type { ComponentProps, ReactNode } from 'react'
import { AnswerGlyph, ARROW_MARKS } from './glyphs'

/** A touch-first or a narrow screen. */
export const COMPACT_QUERY = '(pointer: coarse), (max-width: 639px)'

/**
 * One list serves both the type and the check at run time, so a new mode is added here alone.
 */
const BUTTON_LABEL_MODES = ['auto', 'none', 'icons', 'words', 'both'] as const
export type ButtonLabelMode = (typeof BUTTON_LABEL_MODES)[number]

/** An unknown word counts as "auto": words where there is room for them. */
export function buttonMode(
  given: Word<ButtonLabelMode> | undefined,
  compact: boolean,
): Exclude<ButtonLabelMode, 'auto'> {
  const known = BUTTON_LABEL_MODES.find((mode) => mode === given)
  // 'words' stays 'words'. Left out, 'auto' or an unknown word gives 'icons' on a compact screen
  // and 'both' elsewhere.
  return known && known !== 'auto' ? known : compact ? 'icons' : 'both'
}

/**
 * The key names that aria-keyshortcuts expects, which differ from the direction names used in the
 * deck.
 */
const ARROW_KEYS: Readonly<Record<Direction, string>> = {
  up: 'ArrowUp',
  left: 'ArrowLeft',
  right: 'ArrowRight',
  down: 'ArrowDown',
}

interface EdgeButtonsProps {
  keyMap: EdgeMap
  /** The edges whose arrow key does something else. */
  keyless?: ReadonlySet<Direction>
  suggested?: Direction
  refs?: EdgeRefs
  suggestionLabel: string
  disabled?: boolean
  /** Hides the buttons, and keeps their room. */
  concealed?: boolean
  mode: Exclude<ButtonLabelMode, 'auto'>
  onAnswer(direction: Direction): void
}

/**
 * Draws the buttons in the order of DECK_DIRECTIONS. A concealed button still takes its place in
 * the markup, but is disabled, out of the tab order and hidden from screen readers. The visible
 * word is hidden from them as well, because the aria-label already says it.
 */
export function EdgeButtons(props: EdgeButtonsProps) {
  const { keyMap, keyless, suggested, refs, suggestionLabel, disabled, concealed, mode, onAnswer } = props
  const buttons = DECK_DIRECTIONS.map((direction) => {
    // An edge without an answer gets no button, so its direction cannot be pressed here.
    const answer = keyMap[direction]
    if (!answer) return null
    // A keyless edge loses the key in both its tooltip and its announced shortcut, but can still
    // be pressed.
    const hasKey = !keyless?.has(direction)
    const title = answer.title ?? answer.label
    return (
      <button
        key={direction}
        ref={(element) => {
          // React calls this with null when the button goes, so the shared record does not keep a
          // removed element.
          if (refs) refs[direction] = element
        }}
        type="button"
        className="orvek-sd-edge"
        data-dir={direction}
        data-tone={answer.tone}
        data-suggested={flag(direction === suggested)}
        data-press-only={flag(answer.pressOnly)}
        data-buttons={mode}
        data-concealed={flag(concealed)}
        aria-label={direction === suggested ? `${answer.label} (${suggestionLabel})` : answer.label}
        aria-keyshortcuts={hasKey ? ARROW_KEYS[direction] : undefined}
        title={hasKey ? `${title}  ${ARROW_MARKS[direction]}` : title}
        aria-hidden={concealed || undefined}
        tabIndex={concealed ? -1 : undefined}
        disabled={disabled || concealed}
        onClick={() => onAnswer(direction)}
      >
        {mode !== 'words' && <AnswerGlyph answer={answer} dir={direction} meaning />}
        {(mode === 'words' || mode === 'both') && (
          <span className="orvek-sd-edge-word" aria-hidden>
            {answer.label}
          </span>
        )}
      </button>
    )
  })
  return <div className="orvek-sd-edges">{buttons}</div>
}

/**
 * The type is left out because it is fixed to 'button', which keeps a press from submitting a form
 * around it.
 */
interface CornerButtonProps extends Omit<ComponentProps<'button'>, 'type'>, DataAttributes {
  corner: 'tl' | 'tr' | 'bl' | 'br' | 'help' | 'menu'
  label: string
  shortcut?: string
  /**
   * Left out, it is a plain button; false makes it a toggle that is off.
   */
  pressed?: boolean
  /** Shows the label beside the glyph. */
  words?: boolean
  children: ReactNode
}

/**
 * A shortcut 'Ctrl+Z' is shown as written in the tooltip and announced as 'Control+Z'. The
 * remaining props are spread last, so a className or title passed in replaces the one set here and
 * is not merged with it.
 */
export function CornerButton({ corner, label, shortcut, pressed, words, children, ...props }: CornerButtonProps) {
  return (
    <button
      type="button"
      className="orvek-sd-corner"
      data-corner={corner}
      aria-label={label}
      title={shortcut ? `${label} (${shortcut})` : label}
      aria-keyshortcuts={shortcut?.replace('Ctrl', 'Control')}
      aria-pressed={pressed}
      {...props}
    >
      {children}
      {words && (
        <span className="orvek-sd-corner-word" aria-hidden>
          {label}
        </span>
      )}
    </button>
  )
}
