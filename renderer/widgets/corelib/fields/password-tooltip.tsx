/*
 * Shows how strong a new password is and which rules it already meets. On each render the text
 * goes through validatePassword, whose checklist feeds the meter, the heading and the list of
 * rules. The component stores no result itself, so the marks follow the value that the parent
 * passes in.
 */
import './password-tooltip.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { usePasswordEstimator, validatePassword } from '../../../foundation/validation/validation.ts'
import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { PasswordMeter } from '../../app/fields/password-meter.tsx'

/**
 * The lowest score at which the heading is no longer marked invalid: 3 passes, 2 does not. The
 * rules in the list don't depend on it.
 */
const STRONG_ENOUGH = 3
/**
 * Only the text shown to the member. The check comes from validatePassword, so a change here does
 * not alter which characters count.
 */
const SPECIAL_CHARACTERS = '! ~ < > , ; : _ = ? * + # . " & § % ° ( ) | [ ] - $ ^ @ /'

/** Lists the rules for a new password, and checks them off while the member types. */
export function PasswordTooltip({ newPassword }: { newPassword: { value: string } }) {
  usePasswordEstimator()
  const checklist = validatePassword(newPassword.value)
  const { containUppercase, containLowercase, containNumber, containSpecialCharacter } = checklist
  // The outer rule is met only when all four inner ones are, so three out of four leave it open.
  const hasAllKinds = containUppercase && containLowercase && containNumber && containSpecialCharacter
  const isStrong = checklist.passwordStrengthScore >= STRONG_ENOUGH
  return (
    <div className="passwordTooltip">
      <PasswordMeter score={checklist.passwordStrengthScore} />
      <p className={clsx('passwordMust', !isStrong && 'isInvalid')}>
        {t('passwordTooltip.subtitle.passwordMustContain')}
      </p>
      <ul className="passwordRules">
        <Rule isValid={checklist.containValidLength}>{t('passwordTooltip.rangeCharacter')}</Rule>
        <Rule isValid={hasAllKinds}>{t('passwordTooltip.characterRule')}</Rule>
        <li>
          <ul className="passwordRules">
            <Rule isValid={containUppercase}>{t('passwordTooltip.uppercase')}</Rule>
            <Rule isValid={containLowercase}>{t('passwordTooltip.lowercase')}</Rule>
            <Rule isValid={containNumber}>{t('passwordTooltip.number')}</Rule>
            <Rule isValid={containSpecialCharacter}>
              {t('passwordTooltip.validSpecialCharacters', { specialCharacters: SPECIAL_CHARACTERS })}
            </Rule>
          </ul>
        </li>
        <Rule isValid={!checklist.contain2SameCharacterInARow}>
          {t('passwordTooltip.no2EqualCharacterInARow')}
        </Rule>
      </ul>
    </div>
  )
}

/**
 * The check icon is rendered in both cases, and only the isValid class tells a met rule from an
 * open one.
 */
const Rule = ({ isValid, children }: { isValid: boolean; children: ReactNode }) => (
  <li className={clsx('passwordRule', isValid && 'isValid')}>
    <CheckIcon size={12} />
    <span>{children}</span>
  </li>
)
