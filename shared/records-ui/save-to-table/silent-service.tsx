import { Button } from '@quendal/design-system/control-button'
import { NoAnswerYet } from '../import-panel'
import type { useMaking } from './use-making'

/** Lets people give up a request that has been silent for a while. */
export function SilentService({ making }: { making: ReturnType<typeof useMaking> }) {
  if (!making.isSilent) return null
  return (
    <div className="flex flex-wrap items-center gap-2">
      <NoAnswerYet />
      <Button variant="outline" onClick={making.stop}>
        Stop
      </Button>
    </div>
  )
}
