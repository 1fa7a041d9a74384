import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { type ReactElement, useEffect, useRef, useState } from 'react'

interface ActionFeedbackButtonProps extends Omit<ButtonProps, 'icon' | 'onClick' | 'children'> {
  icon: ReactElement
  /** Also the button's name. */
  tooltip: string
  onClick(): unknown
  successIcon?: ReactElement
  successTooltip?: string
  /** How long the success is shown, in milliseconds. */
  feedbackDuration?: number
  disabledTooltip?: string
}

const isThenable = (answer: unknown): answer is PromiseLike<unknown> =>
  typeof (answer as PromiseLike<unknown> | undefined)?.then === 'function'

/** An icon button that says when an action that ends at once is done. A promise it leaves to the button's own phases. */
export function ActionFeedbackButton({
  icon,
  tooltip,
  onClick,
  variant = 'quiet',
  glyphTone,
  successIcon = <CheckGlyph />,
  successTooltip = 'Success!',
  feedbackDuration = 2000,
  disabledTooltip,
  disabled = false,
  ...props
}: ActionFeedbackButtonProps) {
  const [succeeded, setSucceeded] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  function press(): unknown {
    const answer = onClick()
    if (isThenable(answer)) return answer
    setSucceeded(true)
    clearTimeout(timer.current)
    timer.current = setTimeout(setSucceeded, feedbackDuration, false)
    return undefined
  }
  const name = succeeded ? successTooltip : (disabled && disabledTooltip) || tooltip
  return (
    <Tooltip>
      <TooltipTrigger asChild>
        <Button
          variant={variant}
          icon={succeeded ? successIcon : icon}
          glyphTone={succeeded ? 'success' : glyphTone}
          aria-label={name}
          // Switched off for good, the button would drop the keyboard and have no tip.
          aria-disabled={disabled || succeeded || undefined}
          onClick={press}
          {...props}
        />
      </TooltipTrigger>
      <TooltipContent side="bottom" sideOffset={5}>
        {name}
      </TooltipContent>
    </Tooltip>
  )
}
