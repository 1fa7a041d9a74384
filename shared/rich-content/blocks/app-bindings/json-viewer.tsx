/*
 * Draws JSON with the host's `OrvekJson` or with the package's viewer. It asks for the member
 * first, since that binding has no fallback and would draw nothing without it.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { type JsonViewerProps, PlainJson } from '@quendal/rich-content/blocks/plain-faces'
import { loadOrvekJson } from '@quendal/rich-content/late-parts'
import { useHasAppBinding } from './bind'
import { OrvekJson } from './kinds'

const PackageJson = clientLazy(loadOrvekJson, { placeholder: PlainJson, missing: PlainJson })

/** JSON in the host's viewer, else in the package's own. */
export function JsonViewer(props: JsonViewerProps) {
  const Viewer = useHasAppBinding('OrvekJson') ? OrvekJson : PackageJson
  return <Viewer {...props} />
}
