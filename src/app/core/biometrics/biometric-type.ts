import { TokenType } from '../../api/portal/sign-in';

/** What the phone recognises its owner by; empty if it can't. */
export type BiometricType = 'face' | 'finger' | 'biometric' | '';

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
