// An island is a block that was cut out of the prose. These tell it what its surroundings want and can do.

import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

export type IslandBlockOptions = Readonly<Record<string, unknown>>

/** Among an island's options: true when the surroundings draw the block's menu. */
export const NATIVE_MENU = 'nativeMenu'

export interface TaskItem {
  readonly id: string
  readonly title: string
  readonly checked: boolean
  readonly children: readonly TaskItem[]
}

/** The web application around an island, which then saves and opens in the application's place. */
export interface IslandWebHost {
  makeTasks(title: string, items: readonly TaskItem[]): void
  openOnWeb(path: string): void
  saveToNotes(title: string, text: string): void
  saveAsContact(text: string): void
}

export const IslandBlockOptionsContext = sharedContext<IslandBlockOptions>(
  '@quendal/rich-content/island-block-options',
  Object.freeze({}),
)
export const ShowHtmlAsPageContext = sharedContext<((html: string) => void) | undefined>(
  '@quendal/rich-content/show-html-as-page',
  undefined,
)
export const IslandWebHostContext = sharedContext<IslandWebHost | undefined>(
  '@quendal/rich-content/island-web-host',
  undefined,
)

export const useIslandBlockOptions = () => use(IslandBlockOptionsContext)
export const useShowHtmlAsPage = () => use(ShowHtmlAsPageContext)
export const useIslandWebHost = () => use(IslandWebHostContext)

/** The option when it is one of the allowed texts. */
export function pickIslandOption<Option extends string>(
  options: IslandBlockOptions,
  key: string,
  allowed: readonly Option[],
): Option | undefined {
  return allowed.find((option) => option === options[key])
}
