/** Pages are drawn on the person's computer alone: there is no server's drawing to agree with first. */
export const useHydrationSettledValue = <Value>(value: Value): Value => value
