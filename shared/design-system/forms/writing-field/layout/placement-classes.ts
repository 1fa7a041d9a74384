const PLACEMENT = new RegExp(
  `^(${[
    'flex-(1|auto|initial|none|\\[.+\\])',
    '(flex-)?(grow|shrink)(-.+)?',
    'basis-.+',
    '(min-|max-)?w-.+',
    'hidden|block|inline-block|inline',
    '(justify-|place-)?self-.+',
    'order-.+',
    '(col|row)-(span|start|end)-.+',
    'm[trblxyse]?-.+',
  ].join('|')})$`,
)

/** Without variants such as `sm:`, and without the marks of an important or negative one. */
const utilityOf = (word: string): string => {
  // A colon within brackets belongs to the value.
  const variants = /^(?:(?:[^:[\]]|\[[^\]]*\])+:)+/.exec(word)?.[0] ?? ''
  return word.slice(variants.length).replace(/^!/, '').replace(/^-/, '')
}

/** Parts a field's classes into those that place it among its neighbours, and those that are about the text. */
export function splitPlacementClasses(className = ''): { placement: string; own: string } {
  const words = className.split(/\s+/).filter(Boolean)
  const { placement = [], own = [] } = Object.groupBy(words, (word) =>
    PLACEMENT.test(utilityOf(word)) ? 'placement' : 'own',
  )
  return { placement: placement.join(' '), own: own.join(' ') }
}
