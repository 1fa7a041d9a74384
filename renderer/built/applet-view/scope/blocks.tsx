// Two pieces that stored code knows by names of their own.
import TasksArtifact from '@quendal/artifacts/tasks'
import { KindValue } from '../../content-host/kind-value'

/** A chart of given data: its `type`, `title` and `data`. */
export const ChartBlock = (chart: Readonly<Record<string, unknown>>) => <KindValue kind="chart" value={chart} />

/** A checklist from the task lines of a text. */
export const TasksBlock = ({ content }: { content: string }) => <TasksArtifact data={{ content }} />
