export { type Candidate, candidateLabel, formatAudience, NAME_CLAMP_CHARS } from './candidate'
export { CandidateIdentity, type CandidateIdentityProps } from './candidate-identity'
export { CandidateLink } from './candidate-link'
export { CandidatePickList, type CandidatePickListProps } from './candidate-pick-list'
