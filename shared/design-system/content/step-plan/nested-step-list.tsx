import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { StatusDot, type StatusDotProps } from '@quendal/design-system/status-dot'
import type { ComponentProps, ReactNode } from 'react'

export interface NestedStep {
  readonly key: string
  readonly label: ReactNode
  readonly tone: StatusDotProps['tone']
  readonly title?: string
  readonly detail?: ReactNode
  /** How deep it lies among the others; each level is indented once more. */
  readonly depth?: number
}

export interface NestedStepListProps extends Omit<ComponentProps<'div'>, 'children'> {
  rows: readonly NestedStep[]
  limit?: number
  label?: string
}

/** The last few steps inside a step, with a count of the earlier ones. */
export function NestedStepList(props: NestedStepListProps) {
  const { rows, limit = 6, label = 'Steps inside this step', className, ...rest } = props
  if (rows.length === 0) return null
  const earlier = Math.max(0, rows.length - limit)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a list element could not begin with the count of earlier steps.
    <div
      role="list"
      aria-label={label}
      data-slot="nested-step-list"
      className={cn('flex min-w-0 flex-col gap-0.5 text-footnote', className)}
      {...rest}
    >
      {earlier > 0 && (
        <span data-slot="nested-step-list-earlier" className="text-muted-foreground">
          +{earlier} earlier
        </span>
      )}
      {rows.slice(earlier).map(({ key, label: name, tone, title, detail, depth = 0 }) => (
        // biome-ignore lint/a11y/useSemanticElements: see above.
        <div
          key={key}
          role="listitem"
          data-slot="nested-step-row"
          data-tone={tone}
          title={title}
          className="flex min-w-0 items-center gap-1.5"
          style={{ paddingInlineStart: `${depth * 0.75}rem` }}
        >
          <StatusDot tone={tone} />
          <span dir="auto" className="min-w-0 truncate">
            {name}
          </span>
          {isGiven(detail) && (
            <span dir="auto" className="ms-auto shrink-0 text-muted-foreground">
              {detail}
            </span>
          )}
        </div>
      ))}
    </div>
  )
}
