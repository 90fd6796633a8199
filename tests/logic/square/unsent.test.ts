import { expect, test } from 'vitest';
import { services } from '@/app/core/services';
import { Failure, SignedOut } from '@/app/core/utils/failure';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { Unsent } from '@/app/modules/square/release/controllers/unsent';

test('what was being published when the sign-in ended waits for its own author, once', async () => {
  const tokens = services.put(TokenService, new TokenService());
  const signIn = async (ownerId: number) => {
    await tokens.saveToken('token');
    await tokens.saveUserInfo(UserInfoModel.fromJson({ ownerId }));
  };
  const unsent = new Unsent('/release/imgt');
  const written = { description: '银杏黄了' };

  await signIn(7);
  const refuse = async () => Promise.reject(new Failure('繁忙'));
  await expect(unsent.during(written, refuse)).rejects.toThrow('繁忙');
  expect(unsent.take()).toBeUndefined();

  const endSignIn = async () => {
    await tokens.removeToken();
    throw new SignedOut();
  };
  await expect(unsent.during(written, endSignIn)).rejects.toThrow(SignedOut);
  await signIn(8);
  expect(unsent.take()).toBeUndefined();
  await signIn(7);
  expect(unsent.take()).toEqual(written);
  expect(unsent.take()).toBeUndefined();
});
