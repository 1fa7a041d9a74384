/*
 * Maps the import paths that the package supplies itself to functions that return their modules.
 * `scopeEntryState` asks here after the page's own modules, so a page can replace any of these. A
 * loader that returns an object makes its entry ready at once; one that returns a promise leaves
 * it pending until that settles.
 */
import * as designSystem from '@quendal/design-system'
import { cn } from '@quendal/design-system/cn'
import * as controls from '@quendal/design-system/controls'
import { DynamicIcon, getIconComponent, RecordTypeIcon, renderIcon } from '@quendal/icons/built'
import { loadSetNamespace } from '@quendal/icons/icon-set'
import * as site from '../site'
import * as classJoiner from '../site/substitutes/class-joiner'
import * as classMerger from '../site/substitutes/class-merger'
import * as image from '../site/substitutes/image'
import * as link from '../site/substitutes/link'
import * as navigation from '../site/substitutes/navigation'
import * as toasts from '../site/substitutes/toasts'
import * as variants from '../site/substitutes/variants'
import { SAFE_REACT } from '../source-gate/safe-react'
import { withBrandIcons } from './brand-icons'
import { UI_ENTRIES } from './entries/ui'
import type { ScopeLoader } from './provided-modules'
import { UI_NAMESPACE } from './ui-namespace'

/**
 * Builds a new object per call, but `startLoad` keeps the first answer for its path.
 */
const iconResolver = () => ({ DynamicIcon, renderIcon, getIconComponent, RecordTypeIcon })

/**
 * Keys have to equal the registry's paths letter for letter. The icon set, the feature icons and
 * the charts load on demand, so their first use is pending. Charts are unwrapped with `default`,
 * because the module's names are looked for on the object returned.
 */
const LOADERS = new Map<string, ScopeLoader>([
  ['react', () => SAFE_REACT],
  ['lucide-react', async () => withBrandIcons(await loadSetNamespace())],
  ['@quendal/icons', iconResolver],
  ['@/components/official/icons/IconResolver', iconResolver],
  ['@quendal/icons/app-icons/feature', () => import('@quendal/icons/app-icons/feature')],
  ['@quendal/design-system', () => designSystem],
  ['@quendal/design-system/controls', () => controls],
  ['@/lib/utils', () => ({ cn })],
  ['@quendal/site', () => site],
  ['clsx', () => classJoiner],
  ['tailwind-merge', () => classMerger],
  ['class-variance-authority', () => variants],
  ['next/link', () => link],
  ['next/image', () => image],
  ['next/navigation', () => navigation],
  ['sonner', () => toasts],
  ['recharts', async () => (await import('./whole-charts')).default],
  ...UI_ENTRIES.map(({ path }): [string, ScopeLoader] => [path, () => UI_NAMESPACE]),
])

/** What loads a module that this package itself supplies; nothing for other paths. */
export const packageScopeLoader = (path: string): ScopeLoader | undefined => LOADERS.get(path)
