import { type ComponentProps, type ReactNode, useId } from 'react'
import { KitText } from '../../kit/text'

interface SectionProps extends ComponentProps<'section'> {
  title: string
  /** A control at the end of the title's line. */
  action?: ReactNode
}

export function Section({ title, action, children, ...props }: SectionProps) {
  const id = useId()
  return (
    <section aria-labelledby={id} className="flex min-w-0 flex-col gap-2" {...props}>
      <div className="flex min-h-control-sm items-center justify-between gap-3">
        <KitText as="h2" id={id} variant="headline">
          {title}
        </KitText>
        {action}
      </div>
      <div className="flex min-h-36 flex-1 flex-col rounded-group bg-fill-secondary px-4 py-2">{children}</div>
    </section>
  )
}

/** A name with its value, or with a dash while it has none. */
export function Row({ name, children, ...props }: ComponentProps<'div'> & { name: string }) {
  return (
    <div className="flex min-h-8 flex-wrap items-center justify-between gap-x-4 py-1">
      <KitText tone="secondary" className="wrap-anywhere min-w-0">
        {name}
      </KitText>
      <div className="wrap-anywhere min-w-0" {...props}>
        {children || '—'}
      </div>
    </div>
  )
}

/** What a section says in place of its rows. */
export function Note({ failed, children }: { failed?: boolean; children: ReactNode }) {
  return (
    <KitText
      as="p"
      role={failed ? 'alert' : undefined}
      tone={failed ? 'danger' : 'secondary'}
      className="m-auto py-2 text-center"
    >
      {children}
    </KitText>
  )
}
