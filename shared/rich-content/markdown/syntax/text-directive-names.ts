/** Written as `:name[label]{attributes}`. */
export const TEXT_DIRECTIVE_NAMES: ReadonlySet<string> = new Set(['span', 'mark', 'kbd', 'abbr', 'sup', 'sub'])
