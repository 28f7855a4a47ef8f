/** All parts of the ads log under one name. */
export const TAG = "[AdMediationManager]";
