import { type RefObject, useEffect, useRef } from 'react'

/** Tells what goes on after an answer whether the part that has asked is still there. */
export function useIsGone(): RefObject<boolean> {
  const isGone = useRef(false)
  useEffect(() => {
    // React may put a part back that it has taken out.
    isGone.current = false
    return () => {
      isGone.current = true
    }
  }, [])
  return isGone
}
