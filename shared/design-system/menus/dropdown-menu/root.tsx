// Built on Radix's bare menu, not on its dropdown: the item menu hangs these same panels on an element that is
// already in the page, and a finger must not open a menu as it goes down.

import { flag } from '@quendal/design-system/attributes'
import { createOverlayRoot, overlayRootContext, useOverlayRoot } from '@quendal/design-system/layers/overlay-root'
import type { OpenStateProps } from '@quendal/design-system/layers/use-open-state'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { sharedContext } from '@quendal/kit/shared-context'
import { Menu, Primitive } from 'radix-ui/internal'
import { type ComponentProps, type ReactNode, type RefObject, use, useMemo } from 'react'
import { type DropdownLink, useDropdownLink } from './link'
import { triggerMarks, useTriggerHandlers } from './use-trigger-handlers'

/**
 * The main menu and its submenus keep their open state in separate contexts, so a submenu's panel
 * does not pick up the state of the menu around it.
 */
export const DropdownRootContext = overlayRootContext('dropdown-menu')
export const DropdownSubContext = overlayRootContext('dropdown-submenu')

const LinkContext = sharedContext<(DropdownLink & { modal: boolean }) | null>(
  '@quendal/design-system/dropdown-menu-link',
  null,
)

/**
 * Joins both contexts into one flat object. `LinkedDropdownMenu` provides them together, so a part
 * that lacks either stands outside a menu, and the error says so at once.
 */
export function useDropdown() {
  const [root, link] = [use(DropdownRootContext), use(LinkContext)]
  if (!root || !link) throw new Error('The parts of a dropdown menu must stand inside a `DropdownMenu`.')
  return { root, ...link }
}

export interface DropdownMenuProps extends OpenStateProps {
  /** False leaves the rest of the page usable while the menu is open. */
  modal?: boolean
  dir?: 'ltr' | 'rtl'
  children?: ReactNode
}

/**
 * Takes the link from its caller, so that the panels can hang on an element other than a
 * `DropdownMenuTrigger`. The open state is held by `useOverlayRoot`; Radix only reports changes to
 * it.
 */
export function LinkedDropdownMenu({
  link,
  modal = true,
  dir,
  children,
  ...props
}: DropdownMenuProps & { link: DropdownLink }) {
  const root = useOverlayRoot(props)
  // Keeps the same object while link and `modal` stay the same, so opening the menu does not by
  // itself change the value of `LinkContext`.
  const linked = useMemo(() => ({ ...link, modal }), [link, modal])
  return (
    <DropdownRootContext value={root}>
      <LinkContext value={linked}>
        <Menu.Root open={root.open} onOpenChange={root.setOpen} modal={modal} dir={dir}>
          {children}
        </Menu.Root>
      </LinkContext>
    </DropdownRootContext>
  )
}

export function DropdownMenu(props: DropdownMenuProps) {
  return <LinkedDropdownMenu {...props} link={useDropdownLink()} />
}

/**
 * The id and the marks stand before `props`, so a caller may replace them; the panel allows for
 * that by reading the trigger's actual id. The handlers stand after `props`, as they call the
 * caller's own. `disabled` is taken out because the handlers need it as well as the button.
 */
export function DropdownMenuTrigger({ ref, disabled = false, ...props }: ComponentProps<typeof Primitive.button>) {
  const { root, trigger, triggerId, contentId } = useDropdown()
  return (
    <Menu.Anchor asChild>
      <Primitive.button
        type="button"
        id={triggerId}
        {...triggerMarks(root.open, contentId)}
        data-disabled={flag(disabled)}
        disabled={disabled}
        {...props}
        {...useTriggerHandlers({ ...root, disabled }, props)}
        ref={useMergedRefs(trigger as RefObject<HTMLButtonElement | null>, ref)}
      />
    </Menu.Anchor>
  )
}

export const DropdownMenuSub = createOverlayRoot<ComponentProps<typeof Menu.Sub> & OpenStateProps>(
  DropdownSubContext,
  Menu.Sub,
)
