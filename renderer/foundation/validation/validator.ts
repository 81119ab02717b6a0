import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { PasswordCreationRules } from './password-rules.ts'
import { CommonRules } from './rules.ts'
import type { ValidationRule } from './rules.ts'

interface ValidatorBuilder<Value> {
  /** Returns a new builder and leaves this one unchanged. */
  addRule(rule: ValidationRule<Value>): ValidatorBuilder<Value>
  build(): {
    /** Returns all failures, in the order of the rules. */
    validate(value: Value): ErrorRecord[]
  }
}

const makeBuilder = <Value = string>(
  rules: readonly ValidationRule<Value>[] = [],
): ValidatorBuilder<Value> => ({
  addRule: (rule) => makeBuilder([...rules, rule]),
  build: () => ({ validate: (value) => rules.map((rule) => rule(value)).filter((error) => error !== null) }),
})

export const Validator = { makeBuilder, CommonRules, PasswordCreationRules }
