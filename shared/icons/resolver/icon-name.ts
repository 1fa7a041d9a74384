const KEBAB_CASE = /^[a-z0-9]+(?:-[a-z0-9]+)*$/

/**
 * `arrow-right` as `ArrowRight`; any other form, as that of a mark or an `svg:` name, stays. Names come from
 * records, so what is no text counts as no name.
 */
export function normalizeIconName(name: unknown): string {
  if (typeof name !== 'string') return ''
  return KEBAB_CASE.test(name) ? name.replace(/(?:^|-)(.)/g, (_, first: string) => first.toUpperCase()) : name
}
