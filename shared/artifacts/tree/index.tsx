import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { KindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { TreeView } from './tree-view'

/** A tree that is drawn in plain text, as that of a folder is. */
export default function TreeArtifact({ raw, data }: ArtifactProps) {
  const text = artifactSourceText({ raw, data, form: 'text' })
  if (text === undefined) return null
  return (
    <KindFullScreen title="Tree">
      <TreeView text={text} />
    </KindFullScreen>
  )
}
