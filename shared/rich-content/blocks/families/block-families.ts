import { loadChunk } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import { loadCodeFamily, loadMermaidViews } from '@quendal/rich-content/late-parts'
import { isHostLoaderSettled } from '@quendal/rich-content/loader'
import type { ComponentType } from 'react'
import { ensureHostBlockRegistrations } from './host-registrations'

type View = ComponentType<never>

/** Views of blocks that are loaded together, once the first of them is needed. */
export interface BlockFamily {
  /** Its views by name. */
  load(): Promise<Readonly<Record<string, unknown>>>
  /** In pixels, kept while it loads. */
  readonly minHeight?: number
  /** The margins of what stands there meanwhile. */
  readonly frameClassName?: string
}

const LEAST_HEIGHT = 24

/** What every page has. An embedding adds its own, or replaces these. */
const DEFAULT_FAMILIES: Readonly<Record<string, BlockFamily>> = {
  code: { minHeight: 96, load: () => loadChunk(loadCodeFamily) },
  diagramLoading: {
    minHeight: 120,
    load: () => loadChunk(() => import('@quendal/rich-content/kinds/loading/diagram-loading')),
  },
  mermaidView: { minHeight: 240, load: () => loadChunk(loadMermaidViews) },
}

/** The families of the page by name. Whoever adds one does it before the host's loader has ended. */
export const blockFamilyRegistry = (): Record<string, BlockFamily> =>
  globalSlot('quendal.rich-content.block-families', () => ({ ...DEFAULT_FAMILIES }))

export function blockFamily(name: string): BlockFamily | undefined {
  const families = blockFamilyRegistry()
  return Object.hasOwn(families, name) ? families[name] : undefined
}

export const familyMinHeight = (name: string): number => blockFamily(name)?.minHeight ?? LEAST_HEIGHT
export const familyFrameClassName = (name: string): string => blockFamily(name)?.frameClassName ?? 'my-3'

/** Whether the page has the family, or may still get it. */
export function mayHaveBlockFamily(name: string): boolean {
  ensureHostBlockRegistrations()
  return blockFamily(name) !== undefined || !isHostLoaderSettled()
}

export async function loadFamilyView(family: string, exportName: string): Promise<View | undefined> {
  const views = await blockFamily(family)?.load()
  if (!views) return undefined
  const view = views[exportName]
  if (view) return view as View
  throw new Error(`rich-content: block family "${family}" has no export "${exportName}"`)
}
