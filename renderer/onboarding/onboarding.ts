/** Leads new members, and new studios, to their first game. */
export { OnboardingGate } from './onboarding-gate.tsx'
