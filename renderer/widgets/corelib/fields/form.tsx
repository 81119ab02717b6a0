/*
 * Provides the form element and its layout blocks, each a plain element with a fixed class to
 * which callers can add.
 */
import './form.css'
import clsx from 'clsx'
import type { ComponentProps } from 'react'

export const Form = ({ className, ...attributes }: ComponentProps<'form'>) => (
  <form {...attributes} className={clsx('formWrapper', className)} />
)

/**
 * Returns a new component per class name, so call it once at module level, not during rendering.
 */
const box = (name: string) =>
  function FormBox({ className, ...attributes }: ComponentProps<'div'>) {
    return <div {...attributes} className={clsx(name, className)} />
  }

export const FormHeader = box('formHeader')
export const FormBody = box('formBody')
export const FormFooter = box('formFooter')
export const InputGroup = box('formInputGroup')
