import { ownValue } from '@quendal/kit/own-value'
import { customIconCache, dynamicIconCache } from '../icon-caches'
import type { IconComponent } from '../icon-component'
import { isCustomMarkName, loadCustomMark } from '../marks'

export const DEFAULT_FALLBACK = 'Zap'

export interface IconResolverOptions {
  /** The icons that need no load, by PascalCase name. The resolver adds to it, and so may the caller, later too. */
  readonly staticMap: Record<string, IconComponent>
  /** Drawn when nothing else is found. */
  readonly fallbackZap: IconComponent
  /** Static names that are withheld until the page has hydrated. */
  readonly lateStaticNames?: ReadonlySet<string>
  readonly loadSetIcon: (name: string) => Promise<IconComponent | null>
  readonly hasSetIcon: (name: string) => Promise<boolean>
}

/** Where one resolver finds the icon of a normalised name. */
export class IconSources {
  constructor(private readonly options: IconResolverOptions) {}

  /** The icon, if it needs no load. Before hydration only what a server had counts, so that both draw the same. */
  atHand(name: string, hydrated = true): IconComponent | undefined {
    if (!hydrated) return this.#staticIcon(name, false)
    return customIconCache()[name] ?? this.#staticIcon(name, true) ?? dynamicIconCache()[name]
  }

  fallback(name: string, hydrated = true): IconComponent {
    return this.#staticIcon(name, hydrated) ?? this.options.fallbackZap
  }

  /** Loads a mark or an icon of the set. A miss is not kept; a failed load of the set rejects. */
  async load(name: string): Promise<IconComponent | null> {
    if (isCustomMarkName(name)) return loadCustomMark(name)
    const icon = await this.options.loadSetIcon(name)
    if (icon) dynamicIconCache()[name] = icon
    return icon
  }

  #staticIcon(name: string, hydrated: boolean): IconComponent | undefined {
    const { staticMap, lateStaticNames } = this.options
    return hydrated || !lateStaticNames?.has(name) ? ownValue(staticMap, name) : undefined
  }
}
