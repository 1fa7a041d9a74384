// The generic effect is decoration: it loads apart from the listener, and no re-read waits long for it.
import { lazyModule } from '../../lazy'
import { isPage } from '../page'
import { resultWithin } from '../result-within'

export const EFFECT_ANSWER_MS = 300
export const EFFECT_LOAD_MS = 3000

const effectModule = lazyModule(() => import('../change-effect'))
type GenericEffect = NonNullable<typeof effectModule.loaded>

let hasStarted = false

/** Null outside a page, and when it did not load. */
async function loadGenericEffect(): Promise<GenericEffect | null> {
  if (!isPage()) return null
  hasStarted = true
  try {
    return await effectModule.load()
  } catch (failure) {
    console.warn('change-listener: the generic change effect did not load; the page still updates', failure)
    return null
  }
}

/** The effect, unless it takes too long to come. */
export async function genericEffect(): Promise<GenericEffect | null> {
  const patienceMs = hasStarted ? EFFECT_ANSWER_MS : EFFECT_LOAD_MS
  return effectModule.loaded ?? resultWithin(patienceMs, loadGenericEffect(), null)
}

/**
 * Uses the effect as soon as it has loaded, while the caller goes on. The effect's operations catch their own failures.
 */
export function withGenericEffect(use: (effect: GenericEffect) => void): void {
  if (effectModule.loaded) use(effectModule.loaded)
  else void genericEffect().then((effect) => effect && use(effect))
}

/** Whoever touches the page may soon change a record. */
export function loadEffectAtFirstTouch(): void {
  if (!isPage()) return
  const touched = new AbortController()
  const load = () => {
    touched.abort()
    void loadGenericEffect()
  }
  for (const type of ['pointerdown', 'touchstart', 'keydown']) {
    document.addEventListener(type, load, { capture: true, passive: true, signal: touched.signal })
  }
}
