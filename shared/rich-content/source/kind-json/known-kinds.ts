type KindStateProbe = (kind: string) => string | null | undefined

let probe: KindStateProbe | undefined

/** Lets the registry of kinds say which ones it knows to be gone. Until it does, none is. */
export function setKindStateProbe(stateOf: KindStateProbe): void {
  probe = stateOf
}

export const isKnownAbsentKind = (kind: string): boolean => probe?.(kind) === 'absent'
