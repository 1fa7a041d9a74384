import { ownValue } from '@quendal/kit/own-value'
import { customIconCache } from '../icon-caches'
import type { IconComponent } from '../icon-component'
import { isCustomMarkName } from './names'
import { makeTreeIcon } from './tree-icon'

/** The mark's component, or null. The drawings are loaded on first use; a failed load is tried again next time. */
export async function loadCustomMark(name: string): Promise<IconComponent | null> {
  const cache = customIconCache()
  if (cache[name]) return cache[name]
  if (!isCustomMarkName(name)) return null
  try {
    const tree = ownValue((await import('./marks.generated')).CUSTOM_MARKS, name)
    if (!tree) return null
    cache[name] ??= makeTreeIcon(name, tree)
    return cache[name]
  } catch (error) {
    console.warn(`Failed to load custom icon marks for: ${name}`, error)
    return null
  }
}
