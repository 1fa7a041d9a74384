/** Names that lead from a value to the language's own machinery. */
const PROTOTYPE_NAMES: readonly string[] = ['__proto__', 'constructor', 'prototype']

export const isPrototypeName = (name: string): boolean => PROTOTYPE_NAMES.includes(name)

/** Names that carry the site's own data through a page file's values. */
export const RESERVED_SITE_NAMES = /^(?:__flat|__node|__scope|__orvek\w*)$/i

/** Marks that the site's own code reads. A page file that set them could pass for a part of the site. */
const SITE_ATTRIBUTE = /^data-(?:orvek|site)-/

/** Whether a page file may set this `aria-` or `data-` attribute. */
export function isFreeAttribute(name: string): boolean {
  return /^(?:aria|data)-[a-z0-9-]+$/.test(name) && !isSiteAttribute(name)
}

export const isSiteAttribute = (name: string): boolean => SITE_ATTRIBUTE.test(name)
