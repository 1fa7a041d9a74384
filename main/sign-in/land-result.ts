/** How it ended when a one-use code was traded for a session in a profile, which the web site calls landing. */
export type LandResult =
  | { readonly ok: true }
  | {
      readonly ok: false
      /** The web site's status; 0 when it gave none. */
      readonly status: number
      /** The web site's word for what happened, such as "expired"; empty when it gave none. */
      readonly state: string
      /** A sentence for the person. */
      readonly why?: string
    }

export const UNANSWERED = { ok: false, status: 0, state: '' } as const satisfies LandResult

export const CALLED_OFF = { ok: false, status: 0, state: 'called-off' } as const satisfies LandResult

export const NOT_HANDED = {
  ok: false,
  status: 0,
  state: 'hand',
  why: 'You are signed in to My Orvek, but this app could not be opened signed in. Try again.',
} as const satisfies LandResult

/** The person signed out while this sign-in was under way, or the app has gone. So nothing should try it again, or speak of it. */
export function isCalledOff(result: LandResult | null): boolean {
  return result?.ok === false && result.status === 0 && result.state === CALLED_OFF.state
}
