/*
 * Shows a full sidebar in two ways: one that leaves the page when closed and one that shrinks to
 * its icons. Both use the same frame, which sets the sidebar inside a small box instead of a
 * window. The provider holds whether it is open, and the trigger and the rail work through that,
 * so they have to stay inside it. The menu within keeps its chosen area itself, one for each
 * frame.
 */
import {
  Sidebar,
  SidebarContent,
  SidebarFooter,
  SidebarGroup,
  SidebarGroupAction,
  SidebarGroupContent,
  SidebarGroupLabel,
  SidebarHeader,
  SidebarInput,
  SidebarMenu,
  SidebarMenuAction,
  SidebarMenuBadge,
  SidebarMenuButton,
  SidebarMenuItem,
  SidebarMenuSkeleton,
  SidebarMenuSub,
  SidebarMenuSubButton,
  SidebarMenuSubItem,
  type SidebarProps,
  SidebarProvider,
  SidebarRail,
  SidebarSeparator,
  SidebarTrigger,
} from '@quendal/design-system/sidebar'
import { BoxesGlyph, EllipsisGlyph, PlusGlyph, SettingsGlyph, UsersGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Sidebars'

function Areas() {
  // Chosen by name, so the names must differ. An area with a count gets a badge, and one without
  // gets a button for more; a count of 0 would also get the button, since the test is for a truthy
  // value. The button's label takes the first 20 characters of the name, which keeps the long one
  // short for a screen reader. In the lower menu Late is marked for good and does not follow this
  // state.
  const [area, setArea] = useState('Orders')
  return (
    <SidebarMenu>
      {[
        { name: 'Orders', Icon: BoxesGlyph, count: 12 },
        { name: 'People', Icon: UsersGlyph },
        { name: LONG_NAME, Icon: SettingsGlyph },
      ].map(({ name, Icon, count }) => (
        <SidebarMenuItem key={name}>
          <SidebarMenuButton isActive={area === name} tooltip={name} onClick={() => setArea(name)}>
            <Icon />
            <span>{name}</span>
          </SidebarMenuButton>
          {count ? (
            <SidebarMenuBadge>{count}</SidebarMenuBadge>
          ) : (
            <SidebarMenuAction showOnHover aria-label={`More about ${name.slice(0, 20)}`}>
              <EllipsisGlyph />
            </SidebarMenuAction>
          )}
        </SidebarMenuItem>
      ))}
      <SidebarMenuItem>
        <SidebarMenuSub>
          {['Late', 'Paid'].map((name) => (
            <SidebarMenuSubItem key={name}>
              <SidebarMenuSubButton href="#" isActive={name === 'Late'}>
                <span>{name}</span>
              </SidebarMenuSubButton>
            </SidebarMenuSubItem>
          ))}
        </SidebarMenuSub>
      </SidebarMenuItem>
    </SidebarMenu>
  )
}

/**
 * `defaultOpen` belongs to the provider and is taken out; the rest goes to the sidebar.
 * `className` comes after the spread, so the full height wins over one from the caller.
 */
function Frame({ defaultOpen, ...props }: SidebarProps & { defaultOpen?: boolean }) {
  // A transform makes an element the box that fixed children are placed by, even when it moves
  // nothing. Without it the column would stand at the edge of the window. `min-h-0` lets the
  // provider be as low as the frame. The shortcut is off because two providers share this page,
  // and one key press should not have to answer for both.
  return (
    // The column is fixed to the window; here, to its frame.
    <div className="transform-[translate(0)] h-104 w-full overflow-hidden rounded-group border">
      <SidebarProvider defaultOpen={defaultOpen} keyboardShortcut={false} className="h-full min-h-0">
        <Sidebar {...props} className="h-full">
          <SidebarHeader>
            <SidebarInput aria-label="Search" placeholder="Search" />
          </SidebarHeader>
          <SidebarContent>
            <SidebarGroup>
              <SidebarGroupLabel>Areas</SidebarGroupLabel>
              <SidebarGroupAction aria-label="Add an area">
                <PlusGlyph />
              </SidebarGroupAction>
              <SidebarGroupContent>
                <Areas />
              </SidebarGroupContent>
            </SidebarGroup>
            <SidebarSeparator />
            <SidebarGroup>
              <SidebarMenuSkeleton showIcon />
              <SidebarMenuSkeleton showIcon />
            </SidebarGroup>
          </SidebarContent>
          <SidebarFooter>
            <SidebarMenuButton variant="outline">
              <SettingsGlyph />
              <span>Settings</span>
            </SidebarMenuButton>
          </SidebarFooter>
          <SidebarRail />
        </Sidebar>
        {/* In a page of its own this is the `SidebarInset`. */}
        <div className="flex flex-1 items-center gap-2 self-start p-3">
          <SidebarTrigger />
          Orders
        </div>
      </SidebarProvider>
    </div>
  )
}

/**
 * The second frame starts closed, so its icons are seen at once; the first leaves the start to the
 * provider.
 */
export default function Sidebars() {
  return (
    <>
      <Example title="Leaves the page">
        <Frame />
      </Example>
      <Example title="Shrinks to its icons">
        <Frame collapsible="icon" variant="floating" defaultOpen={false} />
      </Example>
    </>
  )
}
