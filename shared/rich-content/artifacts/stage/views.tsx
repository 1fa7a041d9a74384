import { type ClientLazy, clientLazy } from '@quendal/kit/lazy'
import { BlockLoadingFrame } from '@quendal/rich-content/blocks/failures'
import { PlainCode } from '@quendal/rich-content/blocks/plain-faces/plain-code'
import { type ArtifactProps, artifactSourceText } from '../data'
import { PACKAGE_RENDERER_LOADERS } from '../loaders'
import { getArtifactDef } from '../types'

const HEIGHT_PX = 96

/** While the view's code can't be had, people read what it would draw. */
const ArtifactSource = ({ data = null, serverData = null, raw }: ArtifactProps) => (
  <PlainCode code={artifactSourceText({ data: data ?? serverData, raw, form: 'json' }) ?? ''} className="my-3" />
)

const views = new Map<string, ClientLazy<ArtifactProps>>()

/** The view of the type, which is loaded when it is first drawn; nothing for a type without one. */
export function artifactView(canvasType: string): ClientLazy<ArtifactProps> | undefined {
  const type = getArtifactDef(canvasType)?.canvasType
  const load = type && PACKAGE_RENDERER_LOADERS[type]
  if (!load) return undefined
  const known = views.get(type)
  if (known) return known
  const view = clientLazy(load, {
    loading: () => <BlockLoadingFrame family={type} minHeight={HEIGHT_PX} />,
    missing: ArtifactSource,
  })
  views.set(type, view)
  return view
}
