import { clientLazy } from '@quendal/kit/lazy'
import { readHostCapability } from '@quendal/rich-content/host'
import { loadAdvancedMenu } from '@quendal/rich-content/late-parts'
import { useMemo, useState } from 'react'
import type { AdvancedMenuProps, AdvancedMenuState } from './app-record'
import { bindHostComponent, bindHostHook } from './bind'
import { Wrapper } from './fallbacks'

const PackageMenu = clientLazy(loadAdvancedMenu)

export const AdvancedMenu = bindHostComponent(
  'AdvancedMenu',
  (props: AdvancedMenuProps) => (props.isOpen ? <PackageMenu {...props} /> : null),
  "block menus open the package's own menu",
)

/** Nobody can have seen a menu yet, even if one was opened. */
export const isMenuStillLoading = (): boolean => !readHostCapability('app')?.AdvancedMenu && !PackageMenu.isLoaded()

/**
 * Closing keeps the anchor, and a toggle without one reuses it: after open(a), close() and
 * toggle() the menu is open at a again. An open without an anchor clears it.
 */
function useMenuState(): AdvancedMenuState {
  const [state, setState] = useState<{ isOpen: boolean; anchorElement: HTMLElement | null }>({
    isOpen: false,
    anchorElement: null,
  })
  // The closures read the state through updater functions, so two toggles in one event cancel out.
  // The answer is a new object only when the state changes.
  return useMemo(() => {
    const close = () => setState(({ anchorElement }) => ({ isOpen: false, anchorElement }))
    return {
      ...state,
      open: (anchor = null) => setState({ isOpen: true, anchorElement: anchor }),
      close,
      toggle: (anchor) =>
        setState(({ isOpen, anchorElement }) => ({ isOpen: !isOpen, anchorElement: anchor ?? anchorElement })),
      menuProps: { isOpen: state.isOpen, onClose: close },
    }
  }, [state])
}

export const useAdvancedMenu = bindHostHook('useAdvancedMenu', useMenuState, "block menus open the package's own menu")

export const NonEditableContextMenu = bindHostComponent('NonEditableContextMenu', Wrapper, 'no context menu')
export const EditableContextMenu = bindHostComponent('EditableContextMenu', Wrapper, 'no editor context menu')
