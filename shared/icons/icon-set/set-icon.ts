import { ownValue } from '@quendal/kit/own-value'
import { ensureInkRest } from '../air/ensure-ink-rest'
import { type IconComponent, isComponent } from '../icon-component'
import { asSetGlyph } from './as-set-glyph'
import { loadSetNamespace } from './set-namespace'

const ALIAS_PREFIX = 'Lucide'
const ALIAS_SUFFIX = 'Icon'

/** What the set exports beside its icons. Drawn as an icon, each would throw or draw nothing. */
export const SET_NON_ICON_EXPORTS: readonly string[] = [
  'default',
  'createLucideIcon',
  'Icon',
  'icons',
  'LucideProvider',
  'useLucideContext',
]

/** The forms under which the set may know a name, in the order to try them. */
export function iconNameCandidates(name: string): string[] {
  const forms = name.startsWith(ALIAS_PREFIX) ? [name, name.slice(ALIAS_PREFIX.length)] : [name]
  const suffixed = forms.filter((form) => form.endsWith(ALIAS_SUFFIX) && form !== ALIAS_SUFFIX)
  return [...forms, ...suffixed.map((form) => form.slice(0, -ALIAS_SUFFIX.length))]
}

/** The set's icon of this (normalised) name, or null. The first call loads the whole set. */
export async function loadSetIcon(name: string): Promise<IconComponent | null> {
  const [namespace] = await Promise.all([loadSetNamespace(), ensureInkRest()])
  const icon = iconNameCandidates(name)
    .filter((form) => !SET_NON_ICON_EXPORTS.includes(form))
    .map((form) => ownValue(namespace, form))
    .find(isComponent)
  return icon ? asSetGlyph(icon) : null
}

export async function hasSetIcon(name: string): Promise<boolean> {
  return (await loadSetIcon(name)) !== null
}
