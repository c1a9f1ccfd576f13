/** An alert's title and text. */
export type Notice = readonly [title: string, text: string];

/** A phone and a browser word a failed registration differently. */
interface Notices {
  registerSilent: Notice;
  registerFailed: Notice;
}

export const LOGIN_SILENT: Notice = [
  'Error Logging In',
  'Error logging in, be sure you input your password correctly and are connected to the Internet.',
];

export const LOGIN_FAILED: Notice = [
  'Please Try Again',
  'Error logging in. Be sure to input your email address and password correctly and make sure you have adequate Internet connectivity.',
];

/** The cloud has accepted the password by then. */
export const LOGIN_NOT_KEPT: Notice = [
  'Login Not Saved',
  'Your password is right, but this device could not store your login. Free some storage, then log in again.',
];

/** The account exists by then, and its owner can sign in by hand. */
export const LOGIN_AFTER_REGISTER_FAILED: Notice = [
  'Error',
  'Error logging in after registering. Try hitting back and logging in from the login screen.',
];

export const SIGN_IN_EXPIRED: Notice = [
  'Authentication Error',
  'There was an error authorizing your credentials. Try logging out and back in to your account.',
];

/** For a record that lacks what the cloud wants. */
export const INVALID: Notice = [
  'Validation Error',
  'Your project could not be synced due to some important missing data. Try populating customer data.',
];

export const ON_DEVICE: Notices = {
  registerSilent: [
    'Error Registering',
    'Error registering, be sure you input all fields correctly and are connected to the Internet.',
  ],
  registerFailed: ['Error Registering', 'Error registering, please try again.'],
};

export const IN_BROWSER: Notices = {
  registerSilent: [
    'Error Registering',
    'Error registering account, be sure you are connected to the Internet and try again.',
  ],
  registerFailed: ['Failed to Sign Up', ''],
};
