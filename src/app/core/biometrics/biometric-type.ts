import { TokenType } from '../../api/portal/sign-in';

/** By what the phone knows its owner; empty where it can't. */
export type BiometricType = 'face' | 'finger' | 'biometric' | '';

/** What people call it. */
export const BiometricTypeLabel: Record<BiometricType, string> = {
  face: 'Face ID',
  finger: 'Touch ID',
  biometric: 'Biometric',
  '': '',
};

export function toBiometricType(type: BiometricType | null): TokenType {
  if (type === 'face') return TokenType.Face;
  return type === 'finger' ? TokenType.Finger : TokenType.Biometric;
}
