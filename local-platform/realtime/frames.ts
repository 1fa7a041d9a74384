/** One message of the channel protocol. */
export interface Frame {
  readonly join_ref: unknown
  readonly ref: unknown
  readonly topic: string
  readonly event: string
  readonly payload: unknown
}

/** Version 1 writes a frame as an object, version 2 as a list. */
export type Version = '1.0.0' | '2.0.0'

export function encodeFrame(frame: Frame, version: Version): string {
  const { join_ref, ref, topic, event, payload } = frame
  return JSON.stringify(version === '1.0.0' ? frame : [join_ref, ref, topic, event, payload])
}

/** Nothing for what is no frame. That includes a client's own broadcasts, which are binary: only the database sends. */
export function decodeFrame(text: string): Frame | undefined {
  try {
    const sent = JSON.parse(text)
    const [join_ref = null, ref = null, topic, event, payload] = Array.isArray(sent)
      ? sent
      : [sent.join_ref, sent.ref, sent.topic, sent.event, sent.payload]
    return typeof topic === 'string' && typeof event === 'string' ? { join_ref, ref, topic, event, payload } : undefined
  } catch {
    return undefined
  }
}
