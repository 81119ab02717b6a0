export { Badge, BadgeSize, BadgeType } from '../app/badge.tsx'
