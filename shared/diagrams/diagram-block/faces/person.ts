// What family trees say of people, on the canvas and on paper.
import { wordsIn } from './words'

/** How wide and high the symbol of a person is. */
export const PERSON_SYMBOL = 80

interface LifeYears {
  readonly birthYear?: unknown
  readonly deathYear?: unknown
}

/** "1902–1980", "b. 1902" or "d. 1980", as far as it is known. */
export function lifeYears({ birthYear, deathYear }: LifeYears): string {
  const born = wordsIn(birthYear)
  const died = wordsIn(deathYear)
  if (born && died) return `${born}–${died}`
  return born ? `b. ${born}` : died ? `d. ${died}` : ''
}

/** Anybody whose sex is told, and isn't female, has a square. */
export function symbolOf(gender: unknown): 'female' | 'male' | 'unknown' {
  const word = wordsIn(gender).toLowerCase()
  if (word === 'female') return 'female'
  return word === '' || word === 'unknown' ? 'unknown' : 'male'
}
