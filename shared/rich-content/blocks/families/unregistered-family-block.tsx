/*
 * Draws the body of a block whose family has no registration, with the family's minimum height in
 * both forms it hands to the failure path.
 */
import { FailurePath, LazyBlockFailure, useGuardedBlock } from '../failures'
import { familyMinHeight } from './block-families'

/** Stands for a block that nothing in this page can draw. */
export function UnregisteredFamilyBlock({ family }: { family: string }) {
  // Without a guarded block `place` is empty. With one, `retry` is kept back from the failure
  // body.
  const { retry: _, ...place } = useGuardedBlock() ?? { retry: undefined }
  const box = { 'data-block-family-unregistered': family, style: { minHeight: familyMinHeight(family) } }
  return (
    <FailurePath
      legacy={
        <div
          {...box}
          className="w-full rounded-lg border border-border border-dashed px-3 py-2 text-muted-foreground text-xs"
        >
          Can't show this block here
        </div>
      }
    >
      <div {...box}>
        <LazyBlockFailure
          blockType={family}
          {...place}
          reason="no_component"
          detail={`no host registered the "${family}" block family`}
        />
      </div>
    </FailurePath>
  )
}
