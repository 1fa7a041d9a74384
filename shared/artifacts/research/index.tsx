import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { arrivedValue } from '../arrived-value'
import { MissingGuide } from '../guide/frame'
import { placeOf } from '../guide/place'
import { readResearchReport } from './research-data'
import { ResearchReportView } from './research-view'

export default function ResearchArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const value = useMemo(
    () => arrivedValue({ serverData, data, raw, isStreamActive }),
    [serverData, data, raw, isStreamActive],
  )
  const report = useMemo(() => readResearchReport(value), [value])
  if (!report) return <MissingGuide {...props} canvasType="research" />
  return <ResearchReportView report={report} value={value} place={placeOf(props)} />
}
