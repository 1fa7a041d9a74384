import { cn } from '@quendal/design-system/cn'
import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { KitNotices } from './notices/stack'
import { KitText } from './text'
import { watchSize } from './watch-size'

/** The `className` of a screen in the welcome layout's pane. Auto margins centre it and still let it scroll. */
export const CENTRED_IN_PANE = 'bg-transparent py-10 *:my-auto'

/** The heading names the page, and the form on it. */
export const AUTH_HEADING_ID = 'auth-heading'

export interface AuthScreenProps {
  /** The address of a picture. */
  icon?: string
  title: ReactNode
  titleSize?: 'large' | 'quiet'
  line?: ReactNode
  children?: ReactNode
  /** The actions. Left out, their row stays, empty; null takes it away. */
  footer?: ReactNode
  links?: ReactNode
  /** Banners or plain lines under the body. */
  notices?: ReactNode
  /** Hears the height in pixels that the screen needs. */
  onFit?(height: number): void
  className?: string
}

export function AuthScreen(props: AuthScreenProps) {
  const { icon, title, titleSize, line, children, footer, links, notices, onFit, className } = props
  const columnRef = useRef<HTMLDivElement>(null)

  useLayoutEffect(() => {
    const column = columnRef.current
    const main = column?.parentElement
    if (!onFit || !column || !main) return
    return watchSize(column, () => {
      const { paddingTop, paddingBottom } = getComputedStyle(main)
      onFit(column.offsetHeight + Number.parseFloat(paddingTop) + Number.parseFloat(paddingBottom))
    })
  }, [onFit])

  return (
    <main
      data-auth-screen=""
      aria-labelledby={AUTH_HEADING_ID}
      className={cn('flex h-full flex-col overflow-y-auto bg-window px-6 pt-8 pb-5 text-label', className)}
    >
      <div ref={columnRef} className="mx-auto flex w-full max-w-form shrink-0 flex-col">
        <div className="flex flex-col items-center gap-4">
          {icon && <img src={icon} alt="" width={80} height={80} draggable={false} />}
          <div className="wrap-anywhere flex flex-col items-center gap-1 text-center">
            <KitText as="h1" id={AUTH_HEADING_ID} variant={titleSize === 'quiet' ? 'title-3' : 'title-1'} emphasized>
              {title}
            </KitText>
            {line && (
              <KitText as="p" tone="secondary" className="text-balance">
                {line}
              </KitText>
            )}
          </div>
          {children}
        </div>
        <KitNotices placement="flow" className="mt-4">
          {notices}
        </KitNotices>
        {footer !== null && (
          <div data-auth-actions="" className="mt-6 flex min-h-control flex-wrap items-center justify-center gap-2">
            {footer}
          </div>
        )}
        {links && (
          <div
            data-auth-links=""
            className={cn('flex flex-wrap justify-center gap-x-4', footer === null ? 'mt-5' : 'mt-3')}
          >
            {links}
          </div>
        )}
      </div>
    </main>
  )
}
