import { useEffect, useState } from 'react'

/** A window that nobody sees may get no frames, and still tells screen readers how an answer ends. */
const WITHOUT_FRAME_MS = 500

/**
 * What a store holds, drawn at most once a frame. An answer may come in thousands of lines a second, and typing beside
 * it has to stay smooth. Both functions have to stay the same from one drawing to the next.
 */
export function useAtFrame<Value>(subscribe: (listener: () => void) => () => void, read: () => Value): Value {
  const [value, setValue] = useState(read)
  useEffect(() => {
    let frame = 0
    let timer: ReturnType<typeof setTimeout> | undefined
    const forget = () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
      frame = 0
    }
    const draw = () => {
      forget()
      setValue(read)
    }
    draw()
    const leave = subscribe(() => {
      if (frame !== 0) return
      frame = requestAnimationFrame(draw)
      timer = setTimeout(draw, WITHOUT_FRAME_MS)
    })
    return () => {
      leave()
      forget()
    }
  }, [subscribe, read])
  return value
}
