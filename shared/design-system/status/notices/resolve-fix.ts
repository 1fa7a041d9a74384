/*
 * Turns a reference to a registered fix, given as a bare token or as an object, into the label and
 * handler of a button. The reference has to name a token other than "none", find its definition in
 * the registry and pass that definition's optional availability test; otherwise the answer is
 * null.
 */
import { ownValue } from '@quendal/kit/own-value'
import { type FixReference, fixRegistry } from './fix-registry'

export interface ResolvedFix {
  readonly token: string
  readonly label: string
  /** Never rejects. */
  run(): Promise<void>
}

const DEFAULT_LABELS = {
  sign_in: 'Sign in',
  sign_up: 'Sign up',
  pick_organization: 'Pick organization',
  declare_age: 'Add your age',
  guardian_consent: 'Get approval',
  upgrade_plan: 'Upgrade',
  add_points: 'Add points',
  connect_integration: 'Connect',
  grant_permission: 'Allow',
  open_settings: 'Settings',
}

const missed = new Set<string>()

function tellMissing(token: string): void {
  // The set lives as long as the module, so a token is reported once however often its notice is
  // drawn again.
  if (missed.has(token)) return
  missed.add(token)
  console.error(
    `[fixes] No fix "${token}" is registered in this app, so the notice shows without its way through (no-dead-ends § 16). Register it at the app's root: registerFixes({ ${token}: … }).`,
  )
}

/** The button for a fix reference; null when there is none to offer. */
export function resolveFix(reference: FixReference | null | undefined): ResolvedFix | null {
  const { token, params: given, label } = typeof reference === 'string' ? { token: reference } : (reference ?? {})
  if (!token || token === 'none') return null
  const definition = fixRegistry.get(token)
  if (!definition) {
    tellMissing(token)
    return null
  }
  const params = given ?? {}
  if (definition.available && !definition.available(params)) return null

  // An empty label counts as none: the reference's own label comes first, then the definition's,
  // then the default for the token, and "Fix" last.
  return {
    token,
    label: label || definition.label || ownValue(DEFAULT_LABELS, token) || 'Fix',
    async run() {
      try {
        await definition.run(params)
      } catch (error) {
        console.error(`[fixes] "${token}" failed to open`, error)
      }
    },
  }
}
