import type { FirstScreenBridge } from '@quendal/bridges/contract'
import { cn } from '@quendal/design-system/cn'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { useState } from 'react'
import { KitButton } from '../pieces/button'
import type { AccountMenuProps } from './account-menu'

const AccountMenu = clientLazy<AccountMenuProps>(async () => (await import('./account-menu')).AccountMenu, {
  placeholder: ({ children }) => children,
})

/** If this fails, the press that needs the menu loads it again, and reports a failure. */
const preloadMenu = () => AccountMenu.preload().catch(() => {})

interface AccountProps {
  bridge: FirstScreenBridge
  email: string
  /** On what it is drawn: the home's art, or a plain panel. */
  on: 'band' | 'panel'
}

/** Who is signed in. A plain button until its first press, which brings the menu. */
export function Account({ bridge, email, on }: AccountProps) {
  const [wanted, setWanted] = useState(false)
  const button = (
    <KitButton
      data-account={on}
      variant={on === 'band' ? 'secondary' : 'plain'}
      aria-haspopup="menu"
      className={cn(
        'window-no-drag min-w-0 max-w-80 shrink pr-2 font-normal [&_svg]:size-icon-sm',
        on === 'panel' && 'text-label-secondary',
      )}
      {...(!wanted && {
        'aria-expanded': false,
        onPointerEnter: preloadMenu,
        onFocus: preloadMenu,
        onClick: () => setWanted(true),
        onKeyDown: ({ key }) => setWanted(key === 'ArrowDown'),
      })}
    >
      <span className="truncate">{email}</span>
      <ChevronDownGlyph className="text-label-secondary" />
    </KitButton>
  )
  return wanted ? <AccountMenu bridge={bridge}>{button}</AccountMenu> : button
}
