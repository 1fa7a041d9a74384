import { fieldOf } from '@quendal/kit/unknown-value'

/** `lapsed`: the organization no longer admits the person. `retry`: the platform could not tell just now. */
export type OrganizationAdmission = 'lapsed' | 'retry'

const REQUIRED_CODES: readonly unknown[] = ['organization_context_required', 'organization_required']
const FORBIDDEN_CODES: readonly unknown[] = ['organization_forbidden', 'organization_not_member']
const LAPSED_ADMISSIONS: readonly unknown[] = ['denied', 'unknown', 'archived']

/** Whether something was refused because it named no organization. */
export function isOrganizationRequiredError(error: unknown): boolean {
  return REQUIRED_CODES.includes(fieldOf(error, 'code'))
}

/** Whether something was refused because the person may not act in the organization it named. */
export function isOrganizationForbidden(value: unknown): boolean {
  return [value, fieldOf(value, 'detail')].some((part) => FORBIDDEN_CODES.includes(fieldOf(part, 'code')))
}

/** What the response to a refused request says about the person's admission to their organization. */
export function organizationAdmissionOf(status: number, body: unknown): OrganizationAdmission | null {
  const admission = fieldOf(fieldOf(body, 'detail') ?? body, 'organization_admission')
  if (status === 400 && LAPSED_ADMISSIONS.includes(admission)) return 'lapsed'
  return status === 503 && admission === 'unverifiable' ? 'retry' : null
}
