import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveStreamingArtifactData } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { parseDecisionTree } from './decision-tree-data'
import { DecisionTreeBlock } from './decision-tree-view'
import { readWalkState } from './walk'

const asWritten = (text: string) => text

/** Questions that lead a person to what they should do. */
export default function DecisionTreeArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const decisionTree = useMemo(() => {
    const source = resolveStreamingArtifactData({ serverData, data, raw, isStreamActive }, asWritten)
    return source === undefined ? undefined : parseDecisionTree(source)
  }, [serverData, data, raw, isStreamActive])
  const kept = useKeptState(readWalkState, { title: decisionTree?.title, data: decisionTree })
  if (!decisionTree) return <MissingGuide {...props} canvasType="decision-tree" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <DecisionTreeBlock {...{ decisionTree, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
