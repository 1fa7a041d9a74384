import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'

/** True gives every control inside the enlarged touch box, unless the control says otherwise. */
export const TouchBoxScopeContext = sharedContext('@quendal/tap-target:touch-box-scope', false)

/** Whether a control has the touch box: by its own word, else by its scope's. */
export function useTouchBox(touchBox: boolean | undefined): boolean {
  const inScope = useContext(TouchBoxScopeContext)
  return touchBox ?? inScope
}
