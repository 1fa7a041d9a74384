import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { controlValue } from '@quendal/design-system/control-value'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { FIELD_INVALID_CLASS, FIELD_STATE_CLASS, FIELD_SURFACE_CLASS } from '@quendal/design-system/fields/surface'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { type ComponentProps, type ReactNode, useRef } from 'react'
import { boundsStyle, type GrowingHeight, useAutoGrow } from './auto-grow'

const TALL = { medium: 'min-h-[40dvh]', large: 'min-h-[60dvh]' }

export interface BasicTextareaProps extends Omit<ComponentProps<'textarea'>, 'value'>, GrowingHeight {
  value?: ComponentProps<'textarea'>['value'] | null
  mono?: boolean
  invalid?: boolean
  tall?: WordOf<typeof TALL>
  /** Takes all the height that a flex column has left. */
  fill?: boolean
}

export interface TextareaProps extends BasicTextareaProps {
  wrapperClassName?: string
}

export interface TextareaWithPrefixProps extends Omit<TextareaProps, 'prefix'> {
  /** Stands at the top, before the first line. */
  prefix?: ReactNode
}

function Plain({
  value,
  autoGrow,
  minHeight,
  maxHeight,
  mono,
  invalid,
  tall,
  fill,
  className,
  ref,
  ...props
}: BasicTextareaProps) {
  const element = useRef<HTMLTextAreaElement>(null)
  const facts = useFieldFacts({ 'aria-invalid': invalid || undefined, ...props })
  useAutoGrow(element, { value, autoGrow, minHeight, maxHeight })
  return (
    <textarea
      ref={useMergedRefs(element, ref)}
      data-slot="textarea"
      aria-invalid={invalid || undefined}
      style={boundsStyle({ minHeight, maxHeight })}
      {...props}
      {...facts}
      value={controlValue(value)}
      className={cn(
        'block w-full min-w-0 rounded-md px-3 py-2 text-sm shadow-input',
        'transition-[border-color,box-shadow] duration-400 motion-reduce:transition-none',
        FIELD_SURFACE_CLASS,
        FIELD_STATE_CLASS,
        mono && 'font-mono text-xs',
        invalid && FIELD_INVALID_CLASS,
        ownValue(TALL, tall),
        className,
        fill && 'min-h-0 flex-1',
        (autoGrow || fill) && 'resize-none',
      )}
    />
  )
}

const ASKS_FOR_HEIGHT = /(^|\s)(h-full|h-dvh|flex-1|grow)(\s|$)/
const ASKS_FOR_WIDTH = /(^|\s)(w-full|w-screen)(\s|$)/

/** What the element asks of its container has to be asked by the wrapper, which stands between them. */
const spanClass = (className = '') =>
  cn(ASKS_FOR_HEIGHT.test(className) && 'h-full min-h-0', ASKS_FOR_WIDTH.test(className) && 'w-full')

/** The multi-line field of pages. */
export function Textarea({ wrapperClassName, ...props }: TextareaProps) {
  const wrapperClasses = cn(spanClass(props.className), wrapperClassName)
  const field = <Plain {...props} />
  return wrapperClasses ? <div className={wrapperClasses}>{field}</div> : field
}
// A built page has no names of functions, and callers tell their children apart by this one.
Textarea.displayName = 'Textarea'

/** As high as its rows. */
export function BasicTextarea({ className, ...props }: BasicTextareaProps) {
  return <Plain {...props} className={cn('min-h-15 shadow-xs', className)} />
}
BasicTextarea.displayName = 'BasicTextarea'

export function TextareaWithPrefix({ prefix, wrapperClassName, className, ...props }: TextareaWithPrefixProps) {
  return (
    <div
      className={cn('relative', props.fill && 'flex min-h-0 flex-1 flex-col', spanClass(className), wrapperClassName)}
    >
      {isGiven(prefix) && (
        <div className="pointer-events-none absolute start-3 top-3 z-1 text-muted-foreground [:where(&)_svg]:size-4">
          {prefix}
        </div>
      )}
      <Plain {...props} className={cn('resize-y', isGiven(prefix) && 'ps-10', className)} />
    </div>
  )
}
TextareaWithPrefix.displayName = 'TextareaWithPrefix'
