// What stands under the list of options.
import { Button } from '@quendal/design-system/control-button'
import { ErrorBox } from '@quendal/design-system/errors/error-box'
import { Spinner } from '@quendal/design-system/spinner'
import { ExternalLinkGlyph, LockGlyph, PlusGlyph } from '@quendal/icons/glyphs'
import { openWindow } from '@quendal/kit/outbound'
import { inQuotes } from '@quendal/kit/text-direction'
import type { KeyboardEvent, ReactNode } from 'react'
import { withArticle } from './options'
import type { Creation } from './use-creation'

/** The command list would take them, and run its highlighted row at an Enter. */
function keepKeys(event: KeyboardEvent): void {
  // Only the bubbling stops, not the default action, so Enter still presses the focused button.
  // Escape and Tab go on, to close the popover and to move the focus.
  if (event.key !== 'Escape' && event.key !== 'Tab') event.stopPropagation()
}

const Section = ({ children }: { children: ReactNode }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the keys of the controls inside.
  <div className="flex shrink-0 flex-col gap-0.5 border-t p-1" onKeyDown={keepKeys}>
    {children}
  </div>
)

/**
 * Shared by the buttons of all sections. It is spread first, so a button can add to it or override
 * it.
 */
const ROW = { variant: 'quiet', placement: 'row', 'data-row-size': 'menu' } as const

export interface CreateSectionProps {
  noun: string
  /** What is typed and names no option yet. */
  newName: string | undefined
  /**
   * Drawn only while there is a new name; a function is given that name.
   */
  extra: ReactNode | ((name: string) => ReactNode)
  creation: Creation
  /**
   * Takes no name: the picker's `create` reads what is typed by itself.
   */
  onCreate: () => void
}

/**
 * The label follows `newName`: "Cars" gives "Create “Cars”", and undefined gives "Add a
 * category…". Undefined stands for an empty field as well as for a name that an option already
 * has. The error and the request for a name both come from `creation`, which the picker owns.
 */
export function CreateSection({ noun, newName, extra, creation, onCreate }: CreateSectionProps) {
  // Serves twice, as the start of the button's label and as the operation that the error box
  // names.
  const addOne = `Add ${withArticle(noun)}`
  return (
    <Section>
      {newName !== undefined && (typeof extra === 'function' ? extra(newName) : extra)}
      <Button
        {...ROW}
        disabled={creation.isRunning}
        icon={creation.isRunning ? <Spinner /> : <PlusGlyph />}
        // A failure is told below.
        onClick={() => onCreate()}
      >
        {newName === undefined ? `${addOne}…` : `Create ${inQuotes(newName)}`}
      </Button>
      {creation.error && (
        <ErrorBox
          className="wrap-anywhere px-2.5 pb-1 text-caption text-destructive-ink"
          operation={addOne}
          origin="design-system/CreatablePicker"
        >
          {creation.error}
        </ErrorBox>
      )}
      {creation.asksForName && (
        <p role="status" className="wrap-anywhere px-2.5 pb-1 text-caption text-muted-foreground">
          Type the name of the {noun} you want to add — then this creates it.
        </p>
      )}
    </Section>
  )
}

export interface PickerFooterAction {
  /**
   * Also the React key, so two actions of one picker must not share a label.
   */
  readonly label: string
  readonly icon?: ReactNode
  /**
   * Handed on without its object, so it must not rely on `this`. It runs after the picker has
   * closed.
   */
  onSelect(): unknown
  readonly note?: ReactNode
}

export interface FooterSectionProps {
  footerActions?: readonly PickerFooterAction[]
  /** Where the list is managed. */
  manageAction?: { readonly label: string; readonly href: string }
}

/**
 * Closes the picker, then runs the action. The sections leave both to their owner, as they hold no
 * state.
 */
type CloseAndRun = (action: () => unknown) => unknown

export function FooterSection(props: FooterSectionProps & { closeAndRun: CloseAndRun }) {
  const { footerActions = [], manageAction, closeAndRun } = props
  // An empty section would still draw its border and padding.
  if (footerActions.length === 0 && !manageAction) return null
  return (
    <Section>
      {footerActions.map(({ label, icon, note, onSelect }) => (
        <div key={label}>
          <Button {...ROW} icon={icon} onClick={() => closeAndRun(onSelect)}>
            {label}
          </Button>
          {note && <p className="wrap-anywhere px-2.5 pb-1 text-caption text-muted-foreground">{note}</p>}
        </div>
      ))}
      {manageAction && (
        <Button
          {...ROW}
          ink="muted"
          icon={<ExternalLinkGlyph />}
          onClick={() => closeAndRun(() => void openWindow(manageAction.href, '_blank', 'noopener,noreferrer'))}
        >
          {manageAction.label}
        </Button>
      )}
    </Section>
  )
}

export interface LockedSectionProps {
  /** Why the list may not be extended. */
  lockedNote?: ReactNode
  /**
   * Shown only beside a `lockedNote`, because the picker draws this section for the note's sake.
   */
  lockedAction?: { readonly label: string; onSelect(): unknown }
}

/**
 * Does not check the note itself; the picker does so before drawing it. As the same note switches
 * creating off, this section and `CreateSection` do not appear together.
 */
export function LockedSection({
  lockedNote,
  lockedAction,
  closeAndRun,
}: LockedSectionProps & { closeAndRun: CloseAndRun }) {
  return (
    <Section>
      <p className="flex gap-1.5 px-2 py-1 text-footnote text-muted-foreground">
        <LockGlyph className="mt-px size-3.5 shrink-0" />
        <span className="wrap-anywhere min-w-0">{lockedNote}</span>
      </p>
      {lockedAction && (
        <Button
          {...ROW}
          data-row-inset="tight"
          data-row-tone="link"
          icon={<PlusGlyph />}
          onClick={() => closeAndRun(lockedAction.onSelect)}
        >
          {lockedAction.label}
        </Button>
      )}
    </Section>
  )
}
