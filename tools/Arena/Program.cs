Console.Error.WriteLine("Usage: arena match | check | picture | export");
return 2;
