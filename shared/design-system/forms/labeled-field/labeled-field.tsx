/*
 * Lays out a form control with its label, help, description, and a row below for an error, an
 * empty notice and a counter. LabeledField derives from its props which notes apply, and passes
 * the control's id, the id of its note and its state down through FieldFactsProvider, so the
 * control inside can take them up without props of its own. An error takes the place of both the
 * description and the empty notice, while the counter stands beside whichever note is shown.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { isGiven, isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { ErrorActions } from '@quendal/design-system/errors'
import { FieldFactsProvider } from '@quendal/design-system/field-facts'
import { Label } from '@quendal/design-system/fields/label'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import { agentHintText, Tooltip, TooltipContent, TooltipProvider, TooltipTrigger } from '@quendal/design-system/tooltip'
import { CircleAlertGlyph, InfoGlyph } from '@quendal/icons/glyphs'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type ReactNode, useId, useMemo } from 'react'

export interface LabeledFieldProps {
  label: ReactNode
  /** The id of the control. */
  htmlFor?: string
  required?: boolean
  /**
   * Has no effect on a field that is also required.
   */
  optional?: boolean
  /**
   * A string becomes an InfoHint, anything else the content of a tooltip.
   */
  help?: ReactNode
  /**
   * Gives way to an error for as long as there is one.
   */
  description?: ReactNode
  error?: ReactNode
  /** "guidance" is no failure, and offers nothing to report. */
  errorState?: Word<'signed-out' | 'guidance'>
  /** How long the text is, and may be. */
  count?: number
  /**
   * Only colors the counter and completes its text; the field doesn't shorten or refuse anything.
   */
  maxCount?: number
  /** The control's value. With it, a required field says that it is still empty. */
  value?: unknown
  size?: Word<'sm'>
  className?: string
  children: ReactNode
}

/**
 * Null, undefined and mere spaces are blank, and so is an empty array, which turns into ''. The
 * values 0 and false are not, as they read "0" and "false".
 */
const isBlank = (value: unknown) => String(value ?? '').trim() === ''

/** A control of a form, with all that is said of it. */
export function LabeledField({
  label,
  htmlFor,
  required = false,
  optional = false,
  help,
  description,
  error,
  errorState,
  count,
  maxCount,
  value,
  size,
  className,
  children,
}: LabeledFieldProps) {
  const hasError = isGiven(error)
  // Undefined means that the caller doesn't tell the value, so it has to be ruled out before
  // isBlank, which would call it empty. Null does count as empty.
  const isRequiredEmpty = required && value !== undefined && isBlank(value)
  // Tests for a number and not for truth, so a count of 0 is still drawn.
  const hasCounter = isFiniteNumber(count)
  const notesId = useId()
  // Names only a note that is really drawn, so the order here has to match the markup below: the
  // error first, then the description.
  const describedBy = hasError ? `${notesId}-error` : isGiven(description) ? `${notesId}-description` : undefined
  // Kept as the same object until one of the facts changes, so typing that moves only the counter
  // gives the provider no new value.
  const facts = useMemo(
    () => ({ controlId: htmlFor, describedBy, isInvalid: hasError, isRequired: required }),
    [htmlFor, describedBy, hasError, required],
  )
  // The row under the control is drawn only when it has something to say. If that is a counter
  // alone, an empty span fills the left side, because the row spreads its children and the counter
  // belongs on the right.
  return (
    <div data-field-root="" className={cn('flex min-w-0 flex-col gap-1.5', className)}>
      <div className="flex items-center gap-1.5">
        <Label htmlFor={htmlFor} size={size} tone={hasError ? 'destructive' : undefined}>
          {label}
          {required && (
            <span aria-hidden className="text-destructive-ink">
              {' '}
              *
            </span>
          )}
          {!required && optional && (
            <span className="font-normal text-footnote text-muted-foreground"> (optional)</span>
          )}
        </Label>
        <FieldHelpMark help={help} label={label} />
      </div>
      {isGiven(description) && !hasError && (
        <div id={`${notesId}-description`} data-agent-hint="" className="text-footnote text-muted-foreground">
          {description}
        </div>
      )}
      <div data-slot="field-control" data-required-empty={isRequiredEmpty ? 'true' : undefined}>
        <FieldFactsProvider value={facts}>{children}</FieldFactsProvider>
      </div>
      {(hasError || hasCounter || isRequiredEmpty) && (
        <div
          data-only-while-empty={flag(!hasError && !hasCounter)}
          className="flex min-h-4 items-start justify-between gap-3 text-footnote"
        >
          {hasError ? (
            <div role="alert" className="flex min-w-0 items-start gap-1.5 text-destructive-ink">
              <CircleAlertGlyph aria-hidden className="mt-0.5 size-3 shrink-0" />
              <span id={`${notesId}-error`} className="wrap-anywhere min-w-0">
                {error}
              </span>
              {errorState !== 'guidance' && (
                <ErrorActions
                  error={error}
                  {...(isText(error) && { message: String(error) })}
                  {...(errorState && { state: errorState })}
                  origin="design-system/LabeledField"
                />
              )}
            </div>
          ) : isRequiredEmpty ? (
            <div data-slot="field-empty-notice" className="flex items-start gap-1.5 text-muted-foreground">
              <CircleAlertGlyph aria-hidden className="mt-0.5 size-3 shrink-0" />
              Empty — the gray text is an example, not your answer.
            </div>
          ) : (
            <span />
          )}
          {hasCounter && <Counter count={count} max={isFiniteNumber(maxCount) ? maxCount : undefined} />}
        </div>
      )}
    </div>
  )
}

function FieldHelpMark({ help, label }: { help: ReactNode; label: ReactNode }) {
  if (!isGiven(help)) return null
  // The label goes into the name only when it is text, as in "About Name"; an element would be
  // printed as an object.
  if (typeof help === 'string') return <InfoHint text={help} label={isText(label) ? `About ${label}` : 'Help'} />
  return (
    <TooltipProvider delayDuration={150}>
      <Tooltip>
        <TooltipTrigger asChild>
          <button
            type="button"
            aria-label="Help"
            data-agent-hint={agentHintText(help)}
            className="focus-ring grid size-4 cursor-help place-items-center rounded-full text-muted-foreground hover:text-foreground"
          >
            <InfoGlyph className="size-3.5" />
          </button>
        </TooltipTrigger>
        <TooltipContent side="top" agentHint={false} className="max-w-80 text-footnote">
          {help}
        </TooltipContent>
      </Tooltip>
    </TooltipProvider>
  )
}

/**
 * The share of the limit above which the counter starts to warn.
 */
const NEAR = 0.9

/**
 * With a limit of 100, a count of 90 is plain, 91 to 100 are near, and 101 is over. Without a
 * limit the bare count is shown and never marked.
 */
function Counter({ count, max }: { count: number; max: number | undefined }) {
  // Reaching the limit exactly is allowed, so only a count beyond it is over.
  const isOver = max !== undefined && count > max
  const isNear = max !== undefined && !isOver && count > NEAR * max
  return (
    <span
      data-state={isOver ? 'over' : isNear ? 'near' : undefined}
      className={cn(
        'shrink-0 tabular-nums',
        isOver ? 'font-medium text-destructive-ink' : isNear ? 'text-warning-ink' : 'text-muted-foreground',
      )}
    >
      {max === undefined ? count : `${count} / ${max}`}
    </span>
  )
}
