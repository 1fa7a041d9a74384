import { ownValue } from '@quendal/kit/own-key'

const SIGNS: Readonly<Record<string, string>> = {
  times: '×',
  div: '÷',
  pm: '±',
  cdot: '·',
  leq: '≤',
  geq: '≥',
  neq: '≠',
  approx: '≈',
  infty: '∞',
  pi: 'π',
  theta: 'θ',
  alpha: 'α',
  beta: 'β',
  Delta: 'Δ',
  delta: 'δ',
  sum: 'Σ',
  prod: '∏',
  int: '∫',
  lim: 'lim',
  rightarrow: '→',
  to: '→',
}

const MOST_PASSES = 8
const FRACTION = /\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g
const ROOT = /\\sqrt\{([^{}]*)\}/g

/** A formula as one would type it without TeX. */
export function plainTex(tex: string): string {
  let text = tex
  for (let pass = 0; pass < MOST_PASSES; pass++) {
    const before = text
    text = text.replace(FRACTION, '$1/$2').replace(ROOT, '√($1)')
    if (text === before) break
  }
  return text
    .replace(/\\(?:begin|end)\{[^{}]*\}|\\\\|\\[,;:]/g, ' ')
    .replace(/\\!/g, '')
    .replace(/\\(?:left|right)\\?([()[\]{}|])/g, '$1')
    .replace(/\\([A-Za-z]+)/g, (command, name: string) => ownValue(SIGNS, name) ?? command)
    .replace(/([_^])\{([^{}]*)\}/g, '$1$2')
    .replace(/\\[A-Za-z]+\{([^{}]*)\}/g, '$1')
    .replace(/\\([A-Za-z]+)/g, '$1')
    .trim()
}
