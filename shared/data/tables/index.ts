// The declarations by their qualified names: `iam.organizations`, `platform.entity_get`, `projects.projects`.
// A page's bundle holds only those that it names.
import * as hub from './hub.generated'
import * as iam from './iam.generated'
import * as platform from './platform.generated'
import * as projects from './projects.generated'

export { memberships as organizationMembershipsDoor } from './iam.generated'
export { record_system_error as recordSystemError } from './ops.generated'
export { entity_types as entityTypesDoor } from './platform.generated'
export { hub, iam, platform, projects }
