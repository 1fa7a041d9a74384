import type { ComponentProps } from 'react'
import { cn } from '../../cn'
import { useScrollMaskFade } from '../../small-controls/use-scroll-mask-fade'

const FADE_PX = 16

/** Fades where it hides more, and is then a tab stop: WebKit gives the keyboard no other way to scroll it. */
export function ScrollBox({ className, ...props }: Omit<ComponentProps<'div'>, 'ref' | 'style'>) {
  const { ref, style, edges } = useScrollMaskFade('vertical', FADE_PX)
  return (
    <div
      ref={ref}
      style={style}
      tabIndex={edges.start || edges.end ? 0 : undefined}
      className={cn('orvek-peek-scroll', className)}
      {...props}
    />
  )
}
