import { sharedContext } from '@quendal/kit/shared-context'
import type { BlockMenuOptions } from '@quendal/rich-content/contexts/block-menu-options'
import { NATIVE_MENU, useIslandBlockOptions } from '@quendal/rich-content/contexts/islands'
import { type ReactNode, use } from 'react'

const OptionsContext = sharedContext<Partial<BlockMenuOptions> | null>('@quendal/rich-content/block-menu-options', null)
const DrawnContext = sharedContext('@quendal/rich-content/block-menu-drawn', false)

/** How the enclosing block presents itself; null outside of any. */
export const useBlockMenuOptions = (): Partial<BlockMenuOptions> | null => use(OptionsContext)

export function BlockMenuOptionsProvider(props: { value?: Partial<BlockMenuOptions> | null; children?: ReactNode }) {
  const above = useBlockMenuOptions()
  return <OptionsContext value={props.value ?? above}>{props.children}</OptionsContext>
}

/** Whether somebody further out draws the menu of the blocks here. */
export function useBlockMenuDrawn(): boolean {
  const isNative = useIslandBlockOptions()[NATIVE_MENU] === true
  return use(DrawnContext) || isNative
}

export function BlockMenuDrawnProvider({ drawn = true, children }: { drawn?: boolean; children?: ReactNode }) {
  return <DrawnContext value={use(DrawnContext) || drawn}>{children}</DrawnContext>
}
