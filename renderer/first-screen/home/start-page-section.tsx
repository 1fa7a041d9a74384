import { cn } from '@quendal/design-system/cn'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { KitText } from '../../pieces/text'

interface StartPageSectionProps extends ComponentProps<'section'> {
  title: string
  mark?: ReactNode
  footer?: ReactNode
}

export function StartPageSection({ title, mark, footer, className, children, ...props }: StartPageSectionProps) {
  const headingId = useId()
  return (
    <section
      data-slot="start-page-section"
      data-section={title}
      aria-labelledby={headingId}
      className={cn('flex flex-col gap-1.5', className)}
      {...props}
    >
      <div className="flex min-h-6 items-center gap-2 px-1.5">
        {mark}
        <KitText as="h2" dir="auto" id={headingId} variant="headline" truncate={Boolean(mark)}>
          {title}
        </KitText>
      </div>
      <div className="flex flex-wrap items-start gap-1">{children}</div>
      {footer && (
        <KitText as="p" tone="secondary" className="px-1.5">
          {footer}
        </KitText>
      )}
    </section>
  )
}
