export { Badge, BadgeSize, BadgeType } from '../../app/records/badge.tsx'
