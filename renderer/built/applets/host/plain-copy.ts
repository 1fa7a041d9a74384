/** A copy that shares nothing with the value. What cannot be copied, such as a function, leaves nothing. */
export function plainCopy<Value>(value: Value): Value | undefined {
  try {
    return structuredClone(value)
  } catch {
    // The applet gets no hold on an object of ours.
    return undefined
  }
}
