import { cn } from '@quendal/design-system/cn'
import type { ComponentProps } from 'react'
import { ownLook } from './own-look'
import { WelcomeArtPanel } from './welcome-art-panel'

const ART_WIDTHS = { wide: 'w-[54%]', narrow: 'w-[46%]' } as const

export interface WelcomeLayoutProps extends ComponentProps<'div'> {
  /** The screen's name, for tests and style sheets. */
  screen: string
  artWidth?: keyof typeof ART_WIDTHS
}

/** Where a window without a title bar is dragged. */
export function WindowDragStrip() {
  return <div className="window-drag pointer-events-none absolute inset-x-0 top-0 z-20 h-[40px]" />
}

/** The art beside a pane. Where the two do not fit (a narrow window, large text), the pane has all the room. */
export function WelcomeLayout({ screen, artWidth = 'wide', className, children, ...props }: WelcomeLayoutProps) {
  const { name, icon, iconName } = ownLook()
  return (
    <div data-screen={screen} className={cn('@container relative isolate flex h-full bg-window', className)} {...props}>
      <WindowDragStrip />
      <WelcomeArtPanel
        title={name}
        mark={icon}
        markAlt={iconName}
        className={cn('@max-[44rem]:hidden h-full shrink-0 *:[.art-orbit,.art-words]:mr-[28px]', ART_WIDTHS[artWidth])}
      />
      <div className="relative z-10 min-w-0 flex-1 overflow-hidden bg-window @min-[44rem]:-ml-[28px] @min-[44rem]:rounded-l-[20px] @min-[44rem]:shadow-raised">
        {children}
      </div>
    </div>
  )
}
