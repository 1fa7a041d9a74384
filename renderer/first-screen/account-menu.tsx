import type { FirstScreenBridge } from '@quendal/bridges/contract'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import type { ReactElement } from 'react'

export interface AccountMenuProps {
  bridge: FirstScreenBridge
  /** The button that was pressed. */
  children: ReactElement
}

export function AccountMenu({ bridge, children }: AccountMenuProps) {
  return (
    // A modal menu locks scrolling with a style element, which the page's content policy refuses.
    <DropdownMenu defaultOpen modal={false}>
      <DropdownMenuTrigger asChild>{children}</DropdownMenuTrigger>
      <DropdownMenuContent align="end" width="content" className="min-w-44">
        <DropdownMenuItem onSelect={() => bridge.addApp()}>Add App</DropdownMenuItem>
        <DropdownMenuItem onSelect={() => bridge.page('help')}>Help</DropdownMenuItem>
        <DropdownMenuSeparator />
        <DropdownMenuItem onSelect={() => bridge.signOut()}>Sign Out</DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
