@echo off
rem Builds and runs the command-line program for people who work on the game. Without arguments it lists its commands.
dotnet msbuild "%~dp0tools\Arena" -restore -p:Configuration=Release -nologo -v:quiet 1>&2 || exit /b 1
"%~dp0tools\Arena\bin\Release\net10.0\Thornmaw.Arena.exe" %*
